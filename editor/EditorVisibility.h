#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

// Small components by which a template looks or behaves differently in the level editor than in play.

/// Nothing falls while a level is edited.
class DisableRigidBodyInLevelEditor : public Component
{
public:
    void OnCreated() override;
};

/// For markers that players do not see.
class ShowRendererOnlyInLevelEditor : public Component
{
public:
    /// The whole object is switched off in play, not its renderer alone.
    bool DisableObject = false;

    static void Describe(TypeOf<ShowRendererOnlyInLevelEditor>& type);
    void OnStarted() override;
};

/// Lets a level make the object mere scenery. In the editor it keeps its colliders, to be picked by.
class LevelEditorDisableColliders : public Component
{
public:
    bool DisableColliders = false;

    static void Describe(TypeOf<LevelEditorDisableColliders>& type);
    void OnStarted() override;
};

/// Marks what goes out of sight when the editor hides zones, lights and the like.
class LevelEditorHideWithSpecialObjects : public Component
{
};

/// Lets a level leave parts of the object out.
class ToggleVisibilityFromLevelEditor : public Component
{
public:
    bool HideParts = false;
    std::vector<Ref<Object>> PartsToHide;

    static void Describe(TypeOf<ToggleVisibilityFromLevelEditor>& type);
    void OnStarted() override;
};

/// Lets a level's author look behind parts of the object. In play they are there.
class HidePartsInLevelEditor : public Component
{
public:
    bool HideInLevelEditor = false;
    std::vector<Ref<Object>> PartsToHide;

    static void Describe(TypeOf<HidePartsInLevelEditor>& type);
    void OnStarted() override;
};

/// Shows a panel while its object is active in a level that is played; in the editor its renderer marks the place.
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

/// Switches its object off when the editor starts.
class AlwaysHideFromLevelEditor : public Component
{
public:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void hide() { Self().SetActive(false); }
};

/// Keeps its object switched off until the editor starts.
class AlwaysShowWhenLevelEditorActive : public Component
{
public:
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void show() { Self().SetActive(true); }
};

/// A wall that gives way while the editor's camera looks along an axis in that direction: -1, 1, or 0 for never.
class HideFromLevelEditor : public Component
{
public:
    int HideForViewDirectionX = 0, HideForViewDirectionZ = 0;

    static void Describe(TypeOf<HideFromLevelEditor>& type);
    void OnStarted() override;
};

} // namespace tarnwick
