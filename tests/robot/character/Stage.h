#pragma once
#include "ai/CharacterTracker.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/GameApp.h"

namespace tarnwick
{

/// One tick, in seconds.
inline constexpr float step = 1.0f / 60;

/// One peer with a floor. Its template for players is a plain robot without voxels.
class Stage
{
public:
    static constexpr float Speed = 12, JumpSpeed = 18, Gravity = -45, Radius = 0.9f;

    Stage();

    GameApp Own;

    /// Runs `call` with this peer's App as the current one.
    template <class F>
    auto In(F&& call)
    {
        App::Entered here(Own);
        return call();
    }
    /// Adds a box of level geometry. The object's scale is the size.
    Object& Block(const Vector3& centre, const Vector3& size, const Vector3& euler = {});
    /// Adds a ramp that starts at z = 0 and rises ahead.
    Object& Ramp(float degrees);
    FirstPersonMover& Template() { return *_template->Find<FirstPersonMover>(); }
    /// Gives the template's model weapons that cannot cut. The upgrades decide which of them the robot carries.
    void AddWeapons(std::initializer_list<WeaponType> types);
    void GiveUpgrades(std::vector<UpgradeTypeAndLevel> upgrades);
    /// Returns a robot that is controlled by this peer and has its model.
    FirstPersonMover& Spawn(const Vector3& position = {});
    /// Returns the robot that another peer has spawned.
    Found<FirstPersonMover> Seen(NetworkId id);

private:
    Ref<Object> _template;
};

/// A stage with a local game.
class SoloStage : public Stage
{
public:
    SoloStage();
};

} // namespace tarnwick
