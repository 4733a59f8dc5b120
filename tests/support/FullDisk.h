#pragma once

#include <sys/resource.h>

#include <csignal>
#include <cstdint>

// While it lives, no file of this process grows beyond so many bytes.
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
