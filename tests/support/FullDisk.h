#pragma once
#include <csignal>
#include <sys/resource.h>

namespace tarnwick
{

/// While this lives, files can be made, named and deleted, but take no byte.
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
