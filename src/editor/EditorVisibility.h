#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

// Small components that make a template look or behave differently in the level editor than in the game.

/// Keeps its object from falling while a level is edited.
class DisableRigidBodyInLevelEditor : public Component
{
public:
    void OnCreated() override;
};

/// For markers that players must not see.
class ShowRendererOnlyInLevelEditor : public Component
{
public:
    /// If true, the whole object is deactivated in the game, not just its renderer.
    bool DisableObject = false;

    static void Describe(TypeOf<ShowRendererOnlyInLevelEditor>& type);
    void OnStarted() override;
};

/// Lets a level turn off the object's colliders. In the editor they stay on, so that the object can be selected.
class LevelEditorDisableColliders : public Component
{
public:
    bool DisableColliders = false;

    static void Describe(TypeOf<LevelEditorDisableColliders>& type);
    void OnStarted() override;
};

/// Marks objects that disappear when the editor hides zones, lights and the like.
class LevelEditorHideWithSpecialObjects : public Component
{
};

/// Lets a level hide parts of the object.
class ToggleVisibilityFromLevelEditor : public Component
{
public:
    bool HideParts = false;
    std::vector<Ref<Object>> PartsToHide;

    static void Describe(TypeOf<ToggleVisibilityFromLevelEditor>& type);
    void OnStarted() override;
};

/// Lets level authors hide parts of the object to look behind them. The parts are still visible in the game.
class HidePartsInLevelEditor : public Component
{
public:
    bool HideInLevelEditor = false;
    std::vector<Ref<Object>> PartsToHide;

    static void Describe(TypeOf<HidePartsInLevelEditor>& type);
    void OnStarted() override;
};

/// Shows a panel while its object is active in the game. In the editor, its renderer marks the position instead.
class LevelEditorUIInstantiator : public Component
{
public:
    Ref<Object> UITemplate;

    static void Describe(TypeOf<LevelEditorUIInstantiator>& type);
    void OnStarted() override;
    void OnEnabled() override { showPanel(true); }
    void OnDisabled() override { showPanel(false); }
    void OnDestroyed() override;

private:
    void showPanel(bool isShown);

    Ref<Object> _uiInstance;
};

/// Deactivates its object when the editor starts.
class AlwaysHideFromLevelEditor : public Component
{
public:
    void OnCreated() override;

private:
    void hide() { Self().SetActive(false); }
};

/// Keeps its object inactive until the editor starts.
class AlwaysShowWhenLevelEditorActive : public Component
{
public:
    void OnStarted() override;

private:
    void show() { Self().SetActive(true); }
};

/// Hides its object while the editor's camera looks in the given direction along x or z: -1, 1, or 0 for never.
class HideFromLevelEditor : public Component
{
public:
    int HideForViewDirectionX = 0, HideForViewDirectionZ = 0;

    static void Describe(TypeOf<HideFromLevelEditor>& type);
    void OnStarted() override;
};

} // namespace tarnwick
