#pragma once
#include "engine/base/Quaternion.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "robot/character/ClearSight.h"

namespace tarnwick
{

class BattleCruiserController;
class ParticleSystem;

/// Makes the player's ship feel heavy: the camera follows turns with a delay, leans into them, and falls back when the
/// ship accelerates. It is on an object below the camera holder, and moves that object. Rocks between the camera and
/// the ship fade out.
class ShipCamera : public Component
{
public:
    /// The fraction of a turn that the camera catches up per second, and the maximum delay in degrees.
    float FollowSpeed = 6, MostLag = 14;
    /// Degrees that it leans per degree of delay.
    float Lean = 0.5f;
    /// Units that it moves back or sideways, per unit of speed gained per second.
    float Recoil = 0.04f;
    float MostRecoil = 8;
    /// The change of speed within one frame that shakes the camera, for example when a missile or another ship hits.
    /// What the ship's own engines do, such as a dash, does not count.
    float Blow = 15;

    static void Describe(TypeOf<ShipCamera>& type);
    void OnStarted() override;
    void OnLateFrame() override;
    void OnDisabled() override { _sight.Restore(); }

private:
    void keepShipInSight();

    Ref<BattleCruiserController> _ship;
    Quaternion _lagging;
    Vector3 _lastVelocity, _lastFromBlows, _recoil;
    ClearSight _sight;
};

/// Grains of dust around the camera that stand still in space, which makes the speed and direction of the flight
/// visible.
class SpaceDust : public Component
{
public:
    int Count = 90;
    /// They fill a box that extends this far from the camera.
    float Reach = 60;

    static void Describe(TypeOf<SpaceDust>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    Ref<BattleCruiserController> _ship;
    Ref<ParticleSystem> _grains;
};

/// Slowly rolls the player's ship until its deck is level with the world, so that the player keeps a sense of up and
/// down. Any key press overrides it.
class HorizonKeeper : public Component
{
public:
    /// The fraction of the roll that it removes per second, and the maximum in degrees per second.
    float Strength = 0.8f, MostSpeed = 25;

    static void Describe(TypeOf<HorizonKeeper>& type);
    void OnFrame() override;
};

} // namespace tarnwick
