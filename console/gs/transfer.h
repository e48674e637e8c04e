// Images between the host and local memory, and within it.
#pragma once
#include <cstddef>
#include <cstdint>

namespace gs {

// Start a transfer by the values of BITBLTBUF, TRXPOS, TRXREG and TRXDIR. An unfinished transfer ends here.
void start_transfer(uint64_t bitbltbuf, uint64_t trxpos, uint64_t trxreg, int direction);

void write_image(const void *data, size_t quadwords);

} // namespace gs
