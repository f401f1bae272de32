#pragma once
#include "engine/session/Event.h"
#include "net/schema/FireSpreadToken.h"

namespace tarnwick
{

// Automated lasers and spreading fire.

/// A laser starts to aim at a robot.
class CreateAutomatedLaserBlastEvent final : public GlobalEvent<CreateAutomatedLaserBlastEvent, 29, RaisedBy::Server>
{
public:
    Id TargetCharacterNetworkId{this, "TargetCharacterNetworkId"};
    Vector OriginPosition{this, "OriginPosition"};
    Bool AbortOnExit{this, "AbortOnExit"}; ///< true if it is cancelled when its target leaves all laser zones
    Int LaserBlastServerID{this, "LaserBlastServerID"};
};

/// A laser fires.
class ActivateAutomatedLaserBlastEvent final
    : public GlobalEvent<ActivateAutomatedLaserBlastEvent, 32, RaisedBy::Server>
{
public:
    Int LaserBlastServerID{this, "LaserBlastServerID"};
};

/// A laser is cancelled before it fires.
class DismissAutomatedLaserBlastEvent final : public GlobalEvent<DismissAutomatedLaserBlastEvent, 33, RaisedBy::Server>
{
public:
    Int LaserBlastServerID{this, "LaserBlastServerID"};
};

/// Voxels that have caught fire, sent in batches.
class FireSpreadEvent final : public GlobalEvent<FireSpreadEvent, 11, RaisedBy::Server>
{
public:
    /// A blow only makes the server send it sooner. A voxel burns once, so nobody can cause any number of them.
    static constexpr bool IsCharged = false;

    TokenProperty<tarnwick::FireSpreadToken> FireSpreadToken{this, "FireSpreadToken"};
};

} // namespace tarnwick
