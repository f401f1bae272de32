#pragma once
#include "engine/session/Event.h"
#include "net/schema/FireSpreadToken.h"

namespace tarnwick
{

// Automated lasers, and fire that spreads.

/// A laser takes aim at a robot.
class CreateAutomatedLaserBlastEvent final : public GlobalEvent<CreateAutomatedLaserBlastEvent, 29, RaisedBy::Server>
{
public:
    Id TargetCharacterNetworkId{this, "TargetCharacterNetworkId"};
    Vector OriginPosition{this, "OriginPosition"};
    Bool AbortOnExit{this, "AbortOnExit"}; ///< gives up when its target leaves all laser zones
    Int LaserBlastServerID{this, "LaserBlastServerID"};
};

/// A laser fires.
class ActivateAutomatedLaserBlastEvent final
    : public GlobalEvent<ActivateAutomatedLaserBlastEvent, 32, RaisedBy::Server>
{
public:
    Int LaserBlastServerID{this, "LaserBlastServerID"};
};

/// A laser gives up before it fires.
class DismissAutomatedLaserBlastEvent final : public GlobalEvent<DismissAutomatedLaserBlastEvent, 33, RaisedBy::Server>
{
public:
    Int LaserBlastServerID{this, "LaserBlastServerID"};
};

/// Voxels that have caught fire, in batches.
class FireSpreadEvent final : public GlobalEvent<FireSpreadEvent, 11, RaisedBy::Server>
{
public:
    TokenProperty<tarnwick::FireSpreadToken> FireSpreadToken{this, "FireSpreadToken"};
};

} // namespace tarnwick
