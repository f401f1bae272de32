#include "level/triggers/LevelEditorUseButtonTrigger.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/GenericKeyboardHint.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/world/RefValue.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "net/schema/LevelObjectEvents.h"
#include "presentation/effects/DestroyAfterWait.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/UIManager.h"

namespace tarnwick
{

void LevelEditorUseButtonTrigger::Describe(TypeOf<LevelEditorUseButtonTrigger>& type)
{
    using Self = LevelEditorUseButtonTrigger;
    type.Base<LevelEditorBaseTrigger>();
    type.Field("Description", &Self::Description).IncludeInLevelEditor({.DisableValidation = true});
    type.Field("ActivationDistance", &Self::ActivationDistance).IncludeInLevelEditor();
    type.Field("WaitBetweenActivations", &Self::WaitBetweenActivations).IncludeInLevelEditor();
    type.Field("HintScale", &Self::HintScale).IncludeInLevelEditor();
    type.Field("IgnoreInputDisabled", &Self::IgnoreInputDisabled).IncludeInLevelEditor();
    type.Field("KeyboardHintTemplate", &Self::KeyboardHintTemplate);
    type.Field("WaitBetweenHintRefreshes", &Self::WaitBetweenHintRefreshes);
    type.Field("RangePreviewSphereTemplate", &Self::RangePreviewSphereTemplate);
}

void LevelEditorUseButtonTrigger::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    if (!GameModeManager::IsInLevelEditor())
        return;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorSelectionChanged, this,
                                                     &LevelEditorUseButtonTrigger::onSelectionChanged);
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->AddValueChangedListener({this, &LevelEditorUseButtonTrigger::onValueChanged});
}

void LevelEditorUseButtonTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    GlobalEventManager::Instance()->AddEventListener(
        GlobalEvents::PlayerPressUseKey,
        Callback<FirstPersonMover*>(*this, [this](FirstPersonMover* player) { useBy(player); }));
}

bool LevelEditorUseButtonTrigger::isReadyFor(const Character* player) const
{
    return player && Time().Now >= _timeToActivateAgain && !isSpent() && Self().IsActive() &&
           !GameModeManager::IsInLevelEditor() && Distance(player->Position(), Position()) <= ActivationDistance;
}

void LevelEditorUseButtonTrigger::useBy(const Character* player)
{
    if (!isReadyFor(player))
        return;
    rest();
    triggerAllReceiversAndEnemies(false);
}

/// On a client.
void LevelEditorUseButtonTrigger::OnEvent(TriggerActivatedEvent& event)
{
    if (event.TriggerZoneID == ZoneID)
        rest();
    LevelEditorBaseTrigger::OnEvent(event);
}

void LevelEditorUseButtonTrigger::rest()
{
    _timeToActivateAgain = Time().Now + WaitBetweenActivations;
    if (OnlyTriggerOnce || WaitBetweenActivations > 0)
        hideHint();
}

void LevelEditorUseButtonTrigger::OnFrame()
{
    if (IgnoreInputDisabled && InputManager::Instance()->GetButtonDown("Use"))
        useBy(CharacterTracker::Instance()->GetPlayer());
    if (Time().Now < _timeToRefreshHint)
        return;
    _timeToRefreshHint = Time().Now + WaitBetweenHintRefreshes;
    if (isReadyFor(CharacterTracker::Instance()->GetPlayer()))
        showHint();
    else if (_keyboardHint)
        _keyboardHint->Self().SetActive(false);
}

void LevelEditorUseButtonTrigger::showHint()
{
    const UIManager* panels = UIManager::Instance();
    if (!_keyboardHint && KeyboardHintTemplate && panels && panels->UIRoot)
    {
        _keyboardHint = App::Current().World.Instantiate(*KeyboardHintTemplate, Placement(panels->UIRoot->Self()));
        _keyboardHint->Show(Description);
        FollowWorldTransform& follower = *_keyboardHint->Find<FollowWorldTransform>();
        follower.TargetTransform = Self();
        follower.BaseScaleMultiplier = HintScale;
        follower.OnLateFrame();
        _keyboardHint->Self().MakeFirst(); // behind everything else
    }
    if (_keyboardHint)
        _keyboardHint->Self().SetActive(true);
}

void LevelEditorUseButtonTrigger::hideHint()
{
    if (_keyboardHint)
        _keyboardHint->Self().Destroy();
    _keyboardHint = nullptr;
}

void LevelEditorUseButtonTrigger::OnDisabled()
{
    LevelEditorBaseTrigger::OnDisabled();
    hideHint();
}

// --- In the editor ---

void LevelEditorUseButtonTrigger::onSelectionChanged()
{
    if (const ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && placed->IsCurrentlySelected())
        flashRange();
}

void LevelEditorUseButtonTrigger::onValueChanged(const std::string& fieldName)
{
    if (fieldName == "ActivationDistance")
        flashRange();
}

void LevelEditorUseButtonTrigger::flashRange()
{
    if (!_rangePreviewSphere && RangePreviewSphereTemplate)
        _rangePreviewSphere = App::Current().World.Instantiate(*RangePreviewSphereTemplate, Placement(Position()));
    if (!_rangePreviewSphere)
        return;
    _rangePreviewSphere->SetPosition(Position());
    _rangePreviewSphere->SetLocalScale(Vector3::One() * (2 * ActivationDistance));
    _rangePreviewSphere->Find<DestroyAfterWait>()->SetWaitTime(1);
}

} // namespace tarnwick
