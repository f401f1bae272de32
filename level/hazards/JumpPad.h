#pragma once
#include "core/foundation/TemplateInstantiator.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

class FirstPersonMover;
class RigidBody;

/// Throws whoever steps on it along its own up axis, or that of another object. Robots that walk call it themselves, as
/// a part of their command; its trigger volume catches the others, on the server, and loose pieces on every peer.
class JumpPad : public Component
{
public:
    float VelocityMagnitude = 30;
    /// Enemies seek it from no farther; 0 and less for from anywhere.
    float AIMaxSeekDistance = 0;
    /// Where its effect is shown, and how that is turned.
    Ref<Object> RepulseVFXPosition;
    bool IsRepulseVFXForward = false;
    Ref<Object> LaunchDirecionOverride;
    Ref<RigidBody> TestBallTemplate;

    static void Describe(TypeOf<JumpPad>& type);

    /// Ends in the robot's TriggerJump.
    void SendCharacterFlying(FirstPersonMover& character, bool createVFX);
    Vector3 GetLaunchDirection() const;
    /// Of the placed object that it belongs to, by which the peers name it; else 0.
    int GetUniqueSceneIndex() const { return _uniqueSceneIndex; }
    /// For the editor.
    void SpawnTestBall();

    void OnStarted() override;
    void OnDestroyed() override;
    void OnTriggerEnter(Collider& other) override;

private:
    bool mayLaunch(const FirstPersonMover& robot) const;
    void throwGarbage(RigidBody& body);
    void createVFX() const;

    Ref<RigidBody> _currentTestBall;
    double _lastTimeRepulsedGarbage = -1;
    int _uniqueSceneIndex = 0;
};

/// Stands on the floor of a pad, where robots look for it.
class JumpPadReference : public Component
{
public:
    Ref<tarnwick::JumpPad> JumpPad;

    static void Describe(TypeOf<JumpPadReference>& type);
};

/// Gives way to a pad with these values.
class JumpPadSpawner : public TemplateInstantiator
{
public:
    float VelocityMagnitude = 30;
    float AIMaxSeekDistance = -1;

    static void Describe(TypeOf<JumpPadSpawner>& type);
    void OnTemplateInstantiated(Object& instance) override;
};

} // namespace tarnwick
