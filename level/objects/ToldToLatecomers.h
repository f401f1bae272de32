#pragma once
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

/// Base of placed objects that every peer switches on and off by itself. When a player joins late, the server tells
/// them its current state.
class ToldToLatecomers : public GlobalEventListener
{
public:
    using GlobalEventListener::OnEvent;
    void OnEvent(ClientLoadedLevelEvent& event) override;
    void OnEvent(LevelObjectStateEvent& event) override;

protected:
    virtual bool isOnForLatecomers() const = 0;
    /// Called on the latecomer's peer.
    virtual void takeState(bool isOn) = 0;
};

} // namespace tarnwick
