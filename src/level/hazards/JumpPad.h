#pragma once
#include "core/foundation/TemplateInstantiator.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

class FirstPersonMover;
class RigidBody;

/// Throws anyone who steps on it along its own up axis, or along that of another object. Robots that walk call it
/// themselves, as part of executing their command. Its trigger volume catches all other robots, on the server, and
/// loose pieces, on every peer. Robots of players on other machines find the volume in their commands, too.
class JumpPad : public Component
{
public:
    float VelocityMagnitude = 30;
    /// Enemies look for the pad only within this distance; 0 or less means from anywhere.
    float AIMaxSeekDistance = 0;
    /// Where its effect is shown, and in which orientation.
    Ref<Object> RepulseVFXPosition;
    bool IsRepulseVFXForward = false;
    Ref<Object> LaunchDirecionOverride;
    Ref<RigidBody> TestBallTemplate;

    static void Describe(TypeOf<JumpPad>& type);

    /// Launches the robot through its TriggerJump.
    void SendCharacterFlying(FirstPersonMover& character, bool createVFX);
    Vector3 GetLaunchDirection() const;
    /// The index of the placed object that the pad belongs to, by which peers identify the pad; 0 if there is none.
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

/// Shows authors where a pad throws robots, so it falls as fast as they do. Other loose pieces fall more slowly.
class JumpPadTestBall : public Component
{
public:
    void OnPhysicsStep() override;
};

/// On the floor of a pad, where robots find the pad through it.
class JumpPadReference : public Component
{
public:
    Ref<tarnwick::JumpPad> JumpPad;

    static void Describe(TypeOf<JumpPadReference>& type);
};

/// Is replaced by a jump pad with these values.
class JumpPadSpawner : public TemplateInstantiator
{
public:
    float VelocityMagnitude = 30;
    float AIMaxSeekDistance = -1;

    static void Describe(TypeOf<JumpPadSpawner>& type);
    void OnTemplateInstantiated(Object& instance) override;
};

} // namespace tarnwick
