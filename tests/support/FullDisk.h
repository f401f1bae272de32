#pragma once
#include <csignal>
#include <sys/resource.h>

namespace tarnwick
{

/// While this exists, files can be created, renamed and deleted, but not written to.
struct FullDisk
{
    rlimit Before{};
    FullDisk()
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &Before);
        const rlimit none{0, Before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &Before); }
};

} // namespace tarnwick
