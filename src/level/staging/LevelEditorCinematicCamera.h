#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/staging/FilmAfterVictory.h"

namespace tarnwick
{

class Camera;
class ObjectPlacedInLevel;

/// Films a cutscene. It takes over the player's camera while it is on, and returns it afterwards. Only one can be on:
/// the next one takes the camera from it.
class LevelEditorCinematicCamera : public Component
{
public:
    /// Shows a preview of its picture in the editor.
    bool PreviewInLevelEditor = false;
    /// Seconds that the player's camera takes to move here, and back. 0 is a cut.
    float TakeOverTime = 0, ReleaseTime = 0;
    bool DisablePlayerInput = true;
    /// The distance of the camera behind this object.
    float OffsetZ = 0;
    float FieldOfView = 60;
    bool DontTurnOffOnDisable = false;
    bool LookAtPlayer = false;
    /// Seconds that it takes to turn to the player, and back.
    float LookAtPlayerTransitionTime = 0;
    // Child objects.
    Ref<Camera> PreviewCamera;
    Ref<Object> InnerCameraHolder;

    static void Describe(TypeOf<LevelEditorCinematicCamera>& type);

    void TurnOn();
    void TurnOff();
    /// Call this when the player has moved to another robot during the cutscene. Continues immediately with that
    /// robot's camera.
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
    FilmAfterVictory _victory;
};

} // namespace tarnwick
