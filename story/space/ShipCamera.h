#pragma once
#include "engine/base/Quaternion.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "robot/character/ClearSight.h"

namespace tarnwick
{

class BattleCruiserController;
class ParticleSystem;

/// Gives a ship weight in the eyes of its player: the camera comes after it into turns, leans with them, and falls back
/// when it gains speed. It stands on an object below the camera's holder, and moves that. Rocks between both fade out.
class ShipCamera : public Component
{
public:
    /// Of its way into a turn, the share that it goes in a second; and how far it stays behind, in degrees.
    float FollowSpeed = 6, MostLag = 14;
    /// Degrees that it leans for each degree it is behind.
    float Lean = 0.5f;
    /// Units that it falls back, and is left aside, for each unit of speed gained in a second.
    float Recoil = 0.04f;
    float MostRecoil = 8;
    /// A change of speed within one frame that shakes it: a missile, another ship.
    float Blow = 15;

    static void Describe(TypeOf<ShipCamera>& type);
    void OnStarted() override;
    void OnLateFrame() override;
    void OnDisabled() override { _sight.Restore(); }

private:
    void keepShipInSight();

    Ref<BattleCruiserController> _ship;
    Quaternion _lagging;
    Vector3 _lastVelocity, _recoil;
    /// Around both.
    DrawnThings _drawn;
    ClearSight _sight;
    int _framesToNextLook = 0;
};

/// Grains around the camera that stand still in space, so that one sees how fast one flies, and where to.
class SpaceDust : public Component
{
public:
    int Count = 90;
    /// They fill a box that reaches so far from the camera.
    float Reach = 60;

    static void Describe(TypeOf<SpaceDust>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    Ref<BattleCruiserController> _ship;
    Ref<ParticleSystem> _grains;
};

/// Rolls the player's ship back until its deck is level with the world, so that up stays up. It is slow enough to be
/// overruled by every key.
class HorizonKeeper : public Component
{
public:
    /// The share of its roll that it loses in a second, and degrees a second at most.
    float Strength = 0.8f, MostSpeed = 25;

    static void Describe(TypeOf<HorizonKeeper>& type);
    void OnFrame() override;
};

} // namespace tarnwick
