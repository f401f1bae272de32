#pragma once
#include "core/settings/DifficultyTier.h"
#include "engine/render/Camera.h"
#include "engine/world/App.h"

namespace tarnwick
{

// The cameras that a level may bring.

class ArenaCameraTarget;

/// Lets a level set the field of view of a placed camera.
class LevelEditorCameraOptionsTweaker : public Component
{
public:
    /// 0 is what levels say that never set it.
    float FieldOfView = 60;
    Ref<Camera> TargetCamera;

    /// Before those who read its field of view.
    static constexpr int StartStage = 90;
    static void Describe(TypeOf<LevelEditorCameraOptionsTweaker>& type);
    void OnStarted() override;
};

/// Films the level for the screens of the arena, in place of the arena's own camera.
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

/// A viewpoint from which the arena camera shows the level to a player who has yet to enter it.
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
    /// What the editor shows its author.
    Ref<Camera> PreviewCamera;

    static void Describe(TypeOf<LevelEditorPreviewCamera>& type);
    /// In the story the player's difficulty counts, not the tier.
    bool IsCompatibleWithDifficulty(DifficultyTier difficultyTier) const;
    void OnStarted() override;

private:
    void onValueChanged(const std::string& fieldName);
    void refreshPreview();
};

} // namespace tarnwick
