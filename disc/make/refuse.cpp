#include "disc/make/recipe.h"
#include <cerrno>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>

void refuse(const char *format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::fprintf(stderr, "%s: ", program_invocation_short_name);
    std::vfprintf(stderr, format, arguments);
    std::fputc('\n', stderr);
    va_end(arguments);
    std::_Exit(1);
}
