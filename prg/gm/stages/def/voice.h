// A line that is spoken in a battle, by its stream. voices.h names them all.
#pragma once

namespace voices {

struct Voice {
    int stream;
};

} // namespace voices
