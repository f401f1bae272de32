#pragma once

namespace tarnwick
{

/// What robots ask of the player's settings. Ask through Neighbour<PlayerSettings>(); the answers here hold while there
/// are none.
class PlayerSettings
{
public:
    virtual ~PlayerSettings() = default;
    /// His robot clears a way through what lies about.
    virtual bool GetPlayerPushesGarbage() const { return true; }
};

} // namespace tarnwick
