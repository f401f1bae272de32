#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

/// Finds the address of a host while the game goes on: the machine may take many seconds over that.
class HostLookup
{
public:
    explicit HostLookup(std::string host);

    bool IsDone() const;
    /// As numbers with dots; empty for none. Only once it is done.
    const std::string& Address() const;

private:
    struct State;
    /// Shared with the thread that asks: whoever loses interest need not wait for it.
    std::shared_ptr<State> _state;
};

} // namespace tarnwick
