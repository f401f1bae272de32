#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

/// Looks up the address of a host while the game keeps running, because the system may need many seconds for that.
class HostLookup
{
public:
    explicit HostLookup(std::string host);

    bool IsDone() const;
    /// Numbers with dots. Empty if the host was not found. Call this only once IsDone returns true.
    const std::string& Address() const;

private:
    struct State;
    /// Shared with the thread that does the look-up, so this object can be destroyed without waiting for it.
    std::shared_ptr<State> _state;
};

} // namespace tarnwick
