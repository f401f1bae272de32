/*
 * Puts a character model on the screen and registers its face as the speech animator of the
 * fleet's overseer. All of this happens in one routine, which is not started in the level editor
 * and pauses between creating the model and searching it.
 */
#include "story/FleetOverseerTVSet.h"
#include "core/util/TransformUtils.h"
#include "engine/animation/Animator.h"
#include "flow/GameModeManager.h"
#include "presentation/speech/CommentatorAnimator.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

void FleetOverseerTVSet::Describe(TypeOf<FleetOverseerTVSet>& type)
{
    type.Field("CharacterModelTemplate", &FleetOverseerTVSet::CharacterModelTemplate);
    type.Field("OverrideAnimatorController", &FleetOverseerTVSet::OverrideAnimatorController);
    type.Field("HideLegs", &FleetOverseerTVSet::HideLegs);
}

void FleetOverseerTVSet::OnStarted()
{
    if (!GameModeManager::IsInLevelEditor())
        Start(show());
}

Routine FleetOverseerTVSet::show()
{
    CharacterModel& model = App::Current().World.Instantiate(*CharacterModelTemplate, Placement(Self()));
    _characterModel = model;
    model.Self().SetLocalPosition({});
    model.SetAllWeaponModelsInactive();
    if (HideLegs && model.LegsAnimator)
        model.LegsAnimator->Self().SetActive(false);
    // The layer change and the search below see the model as it is at the end of the frame, so
    // they also reach parts added to it until then.
    co_await EndOfFrame();

    TransformUtils::ChangeLayersRecursively(_characterModel->Self(), App::Current().Layers.Of("CutsceneCameraSet"));
    ISpeechAnimator* face = _characterModel->FindBelow<ISpeechAnimator>();
    if (!face)
        co_return;
    SpeechAudioManager::Instance()->SetSpeechAnimator(SpeakerNames::FleetOverseer, face);
    // Only a CommentatorAnimator can take other gestures; for another kind of face the override is
    // ignored.
    auto* gestures = face->As<CommentatorAnimator>();
    if (gestures && OverrideAnimatorController)
        gestures->SetRuntimeAnimatorController(OverrideAnimatorController);
}

} // namespace tarnwick
