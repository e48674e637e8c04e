#include "room/program.h"
#include "room/options.h"
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <sys/personality.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

static std::atomic<pid_t> process;
static int status; // as wait() tells it; read once the program is gone

static void run(const char *binary, const char *name, pid_t play) {
    prctl(PR_SET_PDEATHSIG, SIGKILL); // however `play` ends
    if (getppid() != play)            // it has ended already
        _exit(1);
    personality(ADDR_NO_RANDOMIZE); // the same addresses in every run; it goes on without
    std::signal(SIGINT, SIG_IGN);   // Ctrl-C is for `play`
    execl(binary, name, nullptr);
    std::fprintf(stderr, "play: %s can't be started: %s\n", binary, std::strerror(errno));
    _exit(1);
}

void start_program(Panel *panel, int panel_descriptor, const std::string &name) {
    setenv(kPanelVariable, std::to_string(panel_descriptor).c_str(), 1);
    const std::string binary = std::string(panel->programs) + "/" + name;
    // The program dies with the thread that has started it, so that thread waits for its end.
    std::thread([=] {
        const pid_t play = getpid();
        process = fork();
        if (process == 0)
            run(binary.c_str(), name.c_str(), play);
        if (process < 0)
            fail("no process for %s: %s", name.c_str(), std::strerror(errno));
        while (waitpid(process, &status, 0) < 0 && errno == EINTR)
            ;
        panel->wanted = Panel::kGone;
        wake_word(panel->wanted);
    }).detach();
}

int program_status(const Panel &panel) {
    if (!WIFSIGNALED(status))
        return WEXITSTATUS(status);
    const uint32_t tick = panel.tick;
    std::fflush(stdout);
    std::fprintf(stderr, "play: %s ended by signal %d (%s) at vertical blank %u, %u after its start%s%s\n",
                 panel.running, WTERMSIG(status), strsignal(WTERMSIG(status)), tick, tick - panel.started,
                 panel.crashed[0] ? ", in thread " : "", panel.crashed);
    return 1;
}

void kill_program() {
    if (process > 0)
        kill(process, SIGKILL);
}
