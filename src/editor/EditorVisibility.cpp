/*
 * Small components that make a placed object look or behave differently in the level editor and in
 * the game. Most of them check the game mode once, when they are created or started, and then
 * switch a body, renderer, colliders or parts. Two others wait for the event that the editor has
 * started. Parts that the user can hide are also refreshed when the editor changes a value of the
 * object.
 */
#include "editor/EditorVisibility.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorCameraManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
/// Shows or hides the parts now, and after each change that the editor makes to the placed object.
void hidePartsWhile(Component& owner, const bool& isHidden, const std::vector<Ref<Object>>& parts)
{
    // Captures references, not values, so each refresh reads the current flag. The listener
    // outlives this call, so both arguments must be fields of the owner and not temporaries.
    const auto refresh = [&isHidden, &parts](const std::string&)
    {
        for (Object* part : parts)
            if (part)
                part->SetActive(!isHidden);
    };
    refresh({});
    // Without an ObjectPlacedInLevel, the parts are set once and then left alone.
    if (ObjectPlacedInLevel* placed = owner.Find<ObjectPlacedInLevel>())
        placed->AddValueChangedListener({owner, refresh});
}
} // namespace

void DisableRigidBodyInLevelEditor::OnCreated()
{
    // Needs a RigidBody on the same object, because the result of Find is used directly. A
    // kinematic body is not moved by forces or gravity, so the object stays where it is placed.
    if (GameModeManager::IsInLevelEditor())
        Find<RigidBody>()->SetKinematic(true);
}

void ShowRendererOnlyInLevelEditor::Describe(TypeOf<ShowRendererOnlyInLevelEditor>& type)
{
    type.Field("DisableObject", &ShowRendererOnlyInLevelEditor::DisableObject);
}

void ShowRendererOnlyInLevelEditor::OnStarted()
{
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    // Switching off the object also stops its other components and its children. Otherwise only
    // the renderer goes, and colliders, for example, keep working.
    if (DisableObject)
        Self().SetActive(false);
    else if (MeshRenderer* renderer = Find<MeshRenderer>())
        renderer->SetEnabled(false);
}

void LevelEditorDisableColliders::Describe(TypeOf<LevelEditorDisableColliders>& type)
{
    type.Field("DisableColliders", &LevelEditorDisableColliders::DisableColliders).IncludeInLevelEditor();
}

void LevelEditorDisableColliders::OnStarted()
{
    // The flag is set in the editor but takes effect only outside it, and is read only once, at
    // the start.
    if (DisableColliders && !GameModeManager::IsInLevelEditor())
        for (Collider* collider : Self().AllBelow<Collider>())
            collider->SetEnabled(false);
}

void ToggleVisibilityFromLevelEditor::Describe(TypeOf<ToggleVisibilityFromLevelEditor>& type)
{
    type.Field("HideParts", &ToggleVisibilityFromLevelEditor::HideParts).IncludeInLevelEditor();
    type.Field("PartsToHide", &ToggleVisibilityFromLevelEditor::PartsToHide);
}

// Not tied to a game mode: the parts are hidden in the game as well as in the editor.
void ToggleVisibilityFromLevelEditor::OnStarted() { hidePartsWhile(*this, HideParts, PartsToHide); }

void HidePartsInLevelEditor::Describe(TypeOf<HidePartsInLevelEditor>& type)
{
    type.Field("HideInLevelEditor", &HidePartsInLevelEditor::HideInLevelEditor).IncludeInLevelEditor();
    type.Field("PartsToHide", &HidePartsInLevelEditor::PartsToHide);
}

void HidePartsInLevelEditor::OnStarted()
{
    // Outside the editor the flag is not applied at all, so the parts keep the state they were
    // made with.
    if (GameModeManager::IsInLevelEditor())
        hidePartsWhile(*this, HideInLevelEditor, PartsToHide);
}

void LevelEditorUIInstantiator::Describe(TypeOf<LevelEditorUIInstantiator>& type)
{
    type.Field("UITemplate", &LevelEditorUIInstantiator::UITemplate);
}

void LevelEditorUIInstantiator::OnStarted()
{
    GameUIRoot* panels = GameUIRoot::Instance();
    // Leaves before the mark is removed, so the mark's renderer stays in the editor, in
    // screenshots and when no panel can be made.
    if (GameModeManager::IsInLevelEditorOrTakingScreenshots() || !panels || !UITemplate)
        return;
    // The panel is placed under the UI root and not under this object. It therefore does not
    // follow this object's state, and has to be shown, hidden and destroyed separately below.
    _uiInstance = App::Current().World.Instantiate(*UITemplate, Placement(panels->Self()));
    _uiInstance->MakeFirst(); // so that the game's own panels are drawn on top
    if (MeshRenderer* mark = Find<MeshRenderer>())
        mark->Destroy();
}

void LevelEditorUIInstantiator::showPanel(bool isShown)
{
    // The panel can be destroyed without this component, for example together with the UI root.
    if (_uiInstance && !_uiInstance->IsDoomed())
        _uiInstance->SetActive(isShown);
}

void LevelEditorUIInstantiator::OnDestroyed()
{
    if (_uiInstance)
        _uiInstance->Destroy();
}

void AlwaysHideFromLevelEditor::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorStarted, this,
                                                     &AlwaysHideFromLevelEditor::hide);
}

void AlwaysShowWhenLevelEditorActive::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorStarted, this,
                                                     &AlwaysShowWhenLevelEditorActive::show);
    // Hidden from the start. The subscription above remains, so that the event can still reach the
    // inactive object.
    Self().SetActive(false);
}

void HideFromLevelEditor::Describe(TypeOf<HideFromLevelEditor>& type)
{
    type.Field("HideForViewDirectionX", &HideFromLevelEditor::HideForViewDirectionX).Range(-1, 1);
    type.Field("HideForViewDirectionZ", &HideFromLevelEditor::HideForViewDirectionZ).Range(-1, 1);
}

// Does no hiding itself, but hands the object over to the camera manager, which must exist by now.
void HideFromLevelEditor::OnStarted() { LevelEditorCameraManager::Instance()->TrackHideableArenaObject(*this); }

} // namespace tarnwick
