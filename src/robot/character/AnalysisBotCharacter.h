#pragma once
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

/// A robot that sinks slowly, but rises like other robots when it is thrown into the air.
class AnalysisBotCharacter : public FirstPersonMover
{
public:
    static void Describe(TypeOf<AnalysisBotCharacter>& type);

    void SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                     float verticalForceAddition, Character* characterWhoKickedUs) override;
    void TriggerJump(const Vector3& jumpVelocity) override;

    void OnCreated() override;
    void OnPhysicsStep() override;

private:
    void rise();

    /// The value of its template.
    float _defaultGravityMultiplier = 1;
    bool _hasModifiedGravity = false;
};

} // namespace tarnwick
