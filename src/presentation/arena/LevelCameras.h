#pragma once
#include "core/settings/DifficultyTier.h"
#include "engine/render/Camera.h"
#include "engine/world/App.h"

namespace tarnwick
{

// The cameras that a level can contain.

class ArenaCameraTarget;

/// Lets levels set the field of view of a placed camera.
class LevelEditorCameraOptionsTweaker : public Component
{
public:
    /// Levels that have never set it store 0, which means the default.
    float FieldOfView = 60;
    Ref<Camera> TargetCamera;

    /// Starts before the components that read the field of view.
    static constexpr int StartStage = 90;
    static void Describe(TypeOf<LevelEditorCameraOptionsTweaker>& type);
    void OnStarted() override;
};

/// Films the level for the arena's screens, instead of the arena's own camera.
class LevelEditorArenaCamera : public Component
{
public:
    bool PreviewInLevelEditor = false;
    bool UseHighDefTexture = false;
    bool UseUnlitTexture = false;
    Ref<tarnwick::Camera> Camera;
    std::shared_ptr<Texture> ArenaRenderTexture, PreviewRenderTexture, HighDefRenderTexture;

    static void Describe(TypeOf<LevelEditorArenaCamera>& type);
    void OnStarted() override;
    void OnEnabled() override;
    void OnDestroyed() override;

private:
    void refreshTarget();
    void onValueChanged(const std::string& fieldName);

    bool _hasStarted = false;
};

/// A viewpoint from which the arena camera shows the level to players who have not entered it yet.
class LevelEditorPreviewCamera : public Component
{
public:
    bool PreviewInLevelEditor = false;
    bool AllDifficulties = true;
    bool Bronze = false, Silver = false, Gold = false, Diamond = false, Titanium = false, Uranium = false,
         Insanium = false;
    bool Story_Normal = false, Story_Hard = false, Story_Insane = false;
    Ref<LevelEditorCameraOptionsTweaker> OptionsTweaker;
    Ref<ArenaCameraTarget> CameraTarget;
    /// Shows the view to the author in the editor.
    Ref<Camera> PreviewCamera;

    static void Describe(TypeOf<LevelEditorPreviewCamera>& type);
    /// In the story, this depends on the player's difficulty setting instead of the tier.
    bool IsCompatibleWithDifficulty(DifficultyTier difficultyTier) const;
    void OnStarted() override;

private:
    void onValueChanged(const std::string& fieldName);
    void refreshPreview();
};

} // namespace tarnwick
