#pragma once

#include <sys/resource.h>

#include <csignal>
#include <cstdint>

// While this exists, no file of this process can grow beyond `size` bytes.
struct FullDisk {
    explicit FullDisk(std::uintmax_t size = 0) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual);
        const rlimit full{size, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit usual{};
};
