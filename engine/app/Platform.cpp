#include "engine/app/Platform.h"
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

namespace tarnwick
{

bool Platform::IsDebugBuild()
{
#if defined(__OPTIMIZE__) && !defined(__SANITIZE_ADDRESS__)
    return false;
#else
    return true;
#endif
}

bool Platform::IsPhone()
{
#ifdef __ANDROID__
    return true;
#else
    return false;
#endif
}

bool Platform::IsNetworkReachable()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0)
        return false;
    bool isReachable = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next)
        isReachable |= one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6) &&
                       (one->ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING;
    freeifaddrs(all);
    return isReachable;
}

} // namespace tarnwick
