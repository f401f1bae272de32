#pragma once
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"
#include <optional>

namespace tarnwick
{

/// Where body, legs, chest and camera point. Between commands the view of its player turns on ahead of them.
class Turning : public Faculty
{
public:
    using Faculty::Faculty;

    // In each command.
    /// Back to where the last one has left it facing, as on the server.
    void Begin();
    void Execute(const CommandStep& step);
    void Show(const CommandStep& step);

    /// In each frame, by what its player has looked about since the last command.
    void TurnAhead(float horizontal, float vertical, bool steersEmotes);
    void PauseRotationSmoothing();
    void ResumeRotationSmoothing() { _rotationSmoothingDisabled = false; }
    /// Once a tick: the chest stays ahead while the legs turn, and is held or swings back, also when no new tilt
    /// arrives.
    void TurnObservedTorso();

    /// Upright, whatever its player does.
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
    /// What turns, as the last command left it.
    struct RotationSmoothingState
    {
        Vector3 CharacterModelLocalEulerAngles, CameraHolderLocalEulerAngles, TorsoTransformLocalEulerAngles,
            LocalEulerAngles;
        double StateCaptureTime = 0;
    };
    /// How its driver looks about for a time.
    struct Glance
    {
        float Horizontal, Vertical;
        bool Resets, SteersEmotes;
        float Seconds;
        bool IsFirstExecution;
        bool IsAirCleaving;
    };

    float rotateForMovement(Glance look);
    float getTurn(const Glance& look) const;
    float getNextTorsoTiltXTarget(float verticalLook, bool isFirstExecution);
    float getLegsTarget(bool& resets) const;
    void turnLegs(float seconds);
    void setVerticalTiltOfCameraAndTorso(float targetTorsoTiltX);
    void levelCamera();
    bool shouldSmoothMouseRotation() const;
    void recordLastPostCommandRotationState();
    void resetToLastPostCommandRotationState();
    void onRotationYChanged();
    void onTorsoTiltXChanged();
    void onCharacterModelRotationYChanged();

    CommandHistory<float> _legsYaws;
    /// While each command turned. Swings are not executed again, so a replay must not ask how they stand now.
    CommandHistory<bool> _wasAirCleaving;
    bool _rotationSmoothingDisabled = false;
    std::optional<RotationSmoothingState> _rotationSmoothingState;
    float _cameraVerticalAngleTarget = 0;
    /// The last that was applied, and the one that the last command aimed at.
    float _torsoTiltX = 0, _commandTiltX = 0;
    int _lastServerFrameRotated = 0;
};

} // namespace tarnwick
