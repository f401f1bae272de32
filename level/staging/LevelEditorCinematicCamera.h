#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Camera;
class ObjectPlacedInLevel;

/// Films a cutscene: while it is on it has the player's camera, and gives it back afterwards. One at a time: the next
/// one takes the camera from it.
class LevelEditorCinematicCamera : public Component
{
public:
    /// Shows in the editor what it would film.
    bool PreviewInLevelEditor = false;
    /// Seconds in which the player's camera comes and goes; 0 is a cut.
    float TakeOverTime = 0, ReleaseTime = 0;
    bool DisablePlayerInput = true;
    /// The eye is so far behind it.
    float OffsetZ = 0;
    float FieldOfView = 60;
    bool DontTurnOffOnDisable = false;
    bool LookAtPlayer = false;
    /// Seconds in which it turns to the player, and back.
    float LookAtPlayerTransitionTime = 0;
    // Its parts.
    Ref<Camera> PreviewCamera;
    Ref<Object> InnerCameraHolder;

    static void Describe(TypeOf<LevelEditorCinematicCamera>& type);

    void TurnOn();
    void TurnOff();
    /// The player is in another robot since: films on with that one's camera, at once.
    void TurnOnAfterMidCutscenePlayerReassignment();
    bool HasTakenOverPlayerCamera() const { return _hasTakenOverPlayerCamera; }
    ObjectPlacedInLevel* GetObjectPlacedInLevel() const { return _objectPlacedInLevel; }
    void SetPreviewCameraVisibility(bool turnOn);

    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    void addEventListeners();
    void removeEventListeners();
    void onConsciousnessTransferStarted();
    void onCinematicCameraTurnedOn(LevelEditorCinematicCamera* camera);
    void onDisabledOldMainCamera(Camera* camera);
    void onValueChanged(const std::string& fieldName);
    void letGo();
    void applyOffsetZ();
    void applyFieldOfView();
    void look();

    Ref<ObjectPlacedInLevel> _objectPlacedInLevel;
    Ref<Camera> _camera;
    bool _hasTakenOverPlayerCamera = false, _hasAddedEventListeners = false;
    bool _wasLookingAtPlayerLastFrame = false;
    Vector3 _cameraLookAtPosition;
    static constexpr double NotTurning = -1;
    double _cameraLookTransitionStartTime = NotTurning;
    bool _isOnItsWay = false;
    /// It, or one before it, has to give that back.
    bool _hasDisabledInput = false;
};

} // namespace tarnwick
