#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"
#include <optional>

namespace tarnwick
{

/// The directions of body, legs, chest and camera. Between commands, the player's view already turns ahead.
class Turning : public Faculty
{
public:
    using Faculty::Faculty;

    // Called in each command.
    /// Restores the rotation that the last command ended with, as on the server.
    void Begin();
    void Execute(const CommandStep& step);
    void Show(const CommandStep& step);

    /// Call this in each frame, with the player's look input since the last command.
    void TurnAhead(float horizontal, float vertical, bool steersEmotes);
    void PauseRotationSmoothing();
    void ResumeRotationSmoothing() { _rotationSmoothingDisabled = false; }
    /// Call this once per tick, even if no new tilt has arrived. The chest keeps its direction while the legs turn, and
    /// is held in place or swings back.
    void TurnObservedTorso();

    /// Turns the robot in this direction and upright, regardless of its player.
    void Face(float yaw);
    void InstantlyOrientTowards(const Vector3& targetPosition);
    void InstantlySetTorsoTiltX(float value);
    void ForceTorsoTiltXRefresh();
    void SetVerticalAngleTarget(float target) { _cameraVerticalAngleTarget = target; }
    float GetVerticalCameraTilt() const;
    float GetTorsoRotationY() const;
    float GetTotalTilt() const;
    float GetLookMultiplier() const;

    void Listen(FirstPersonMoverState& state) override;
    void ShowState() override;
    void Save(int serverFrame, FPMoveCommandResult& result) override;
    void Restore(int serverFrame, const FPMoveCommandResult& result) override;

private:
    /// All rotations as the last command left them.
    struct RotationSmoothingState
    {
        Vector3 CharacterModelLocalEulerAngles, CameraHolderLocalEulerAngles, TorsoTransformLocalEulerAngles,
            LocalEulerAngles;
        double StateCaptureTime = 0;
    };
    /// Look input for a period of time.
    struct Glance
    {
        float Horizontal, Vertical;
        bool Resets, SteersEmotes;
        float Seconds;
        bool IsFirstExecution;
        bool IsAirCleaving;
    };
    struct Facing
    {
        int ParentNumber = 0;
        float Yaw = 0;
    };

    float rotateForMovement(Glance look);
    float getTurn(const Glance& look) const;
    float getNextTorsoTiltXTarget(float verticalLook, bool isFirstExecution);
    float getLegsTarget(bool& resets) const;
    void turnLegs(float seconds);
    void setVerticalTiltOfCameraAndTorso(float targetTorsoTiltX);
    void levelCamera();
    void noticeParent();
    float getConfirmedYaw(int serverFrame, float serversYaw);
    bool shouldSmoothMouseRotation() const;
    void recordLastPostCommandRotationState();
    void resetToLastPostCommandRotationState();
    void onRotationYChanged();
    void onTorsoTiltXChanged();
    void onCharacterModelRotationYChanged();

    CommandHistory<float> _legsYaws;
    /// True for each command during which it was cleaving. Replays do not execute swings again, so they must not use
    /// the current state.
    CommandHistory<bool> _wasAirCleaving;
    /// The robot's yaw is measured against its parent: the ground, a mount or the hand that holds it. Each change gets
    /// a new number. The result of an earlier command says nothing about its present yaw.
    CommandHistory<Facing> _facings;
    int _parentNumber = 0;
    /// The frame from which on the server must have the same parent. 0 if its results have shown that it has.
    int _agreesOnParentBy = 0;
    /// Only for comparison, because it may have been destroyed.
    const Object* _parent = nullptr;
    float _yawAtNewParent = 0, _yawAtOldParent = 0, _lastYaw = 0;
    bool _rotationSmoothingDisabled = false;
    std::optional<RotationSmoothingState> _rotationSmoothingState;
    float _cameraVerticalAngleTarget = 0;
    /// The tilt that was last applied, and the one that the last command aimed at.
    float _torsoTiltX = 0, _commandTiltX = 0;
    int _lastServerFrameRotated = 0;
};

} // namespace tarnwick
