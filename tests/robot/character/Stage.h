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

/// One peer with a floor, and a plain robot without voxels as the player's template.
class Stage
{
public:
    static constexpr float Speed = 12, JumpSpeed = 18, Gravity = -45, Radius = 0.9f;

    Stage();

    GameApp Own;

    /// `call` runs with this peer's App as the current one.
    template <class F>
    auto In(F&& call)
    {
        App::Entered here(Own);
        return call();
    }
    /// A box of level geometry; its size is that of the object.
    Object& Block(const Vector3& centre, const Vector3& size, const Vector3& euler = {});
    /// A ramp that begins at z = 0 and rises ahead.
    Object& Ramp(float degrees);
    FirstPersonMover& Template() { return *_template->Find<FirstPersonMover>(); }
    /// The template's model gets weapons that cut nothing; the upgrades decide which the robot carries.
    void AddWeapons(std::initializer_list<WeaponType> types);
    void GiveUpgrades(std::vector<UpgradeTypeAndLevel> upgrades);
    /// Standing there, controlled by this peer, its model made.
    FirstPersonMover& Spawn(const Vector3& position = {});
    /// The robot that another peer has spawned.
    FirstPersonMover* Seen(NetworkId id);

private:
    Ref<Object> _template;
};

/// A stage whose game is a local one.
class SoloStage : public Stage
{
public:
    SoloStage();
};

} // namespace tarnwick
