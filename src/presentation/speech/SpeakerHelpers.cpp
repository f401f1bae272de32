#include "presentation/speech/SpeakerHelpers.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameFlowManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/speech/CommentatorAnimator.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

void SpeakerMaterialSet::Describe(TypeOf<SpeakerMaterialSet>& type)
{
    type.Field("Speaker", &SpeakerMaterialSet::Speaker);
    type.Field("Material", &SpeakerMaterialSet::Material);
}

void SpeakerMaterialSwapper::Describe(TypeOf<SpeakerMaterialSwapper>& type)
{
    type.Field("NobodySpeakingMaterial", &SpeakerMaterialSwapper::NobodySpeakingMaterial);
    type.Field("SpeakerMaterialSets", &SpeakerMaterialSwapper::SpeakerMaterialSets);
}

void SpeakerMaterialSwapper::OnStarted()
{
    for (Event<> name : {GlobalEvents::SpeechSentenceStarted, GlobalEvents::SpeechSequenceFinished})
        GlobalEventManager::Instance()->AddEventListener(name, this, &SpeakerMaterialSwapper::refresh);
    refresh();
}

void SpeakerMaterialSwapper::refresh()
{
    const SpeechSentence* sentence = SpeechAudioManager::Instance()->GetCurrentSentence();
    std::shared_ptr<Material> material = NobodySpeakingMaterial;
    for (const SpeakerMaterialSet& set : SpeakerMaterialSets)
        if (sentence && set.Speaker == sentence->SpeakerName)
        {
            material = set.Material;
            break;
        }
    Find<MeshRenderer>()->Material = material;
}

void ShowWhenSpeakerActive::Describe(TypeOf<ShowWhenSpeakerActive>& type)
{
    type.Field("ShowForSpeaker", &ShowWhenSpeakerActive::ShowForSpeaker);
    type.Field("DelayBeforeHiding", &ShowWhenSpeakerActive::DelayBeforeHiding).AtLeast(0);
}

void ShowWhenSpeakerActive::OnStarted()
{
    if (GameFlowManager::Instance()->IsInEditorMode())
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::SpeechSequenceStarted, this, &ShowWhenSpeakerActive::onSequenceStarted);
    events.AddEventListener(GlobalEvents::SpeechSentenceStarted, this, &ShowWhenSpeakerActive::refresh);
    events.AddEventListener(GlobalEvents::SpeechSequenceFinished, this, &ShowWhenSpeakerActive::refresh);
    Self().SetActive(false);
}

bool ShowWhenSpeakerActive::isTalking() const
{
    const SpeechSentence* sentence = SpeechAudioManager::Instance()->GetCurrentSentence();
    return sentence && sentence->SpeakerName == ShowForSpeaker;
}

void ShowWhenSpeakerActive::refresh()
{
    if (CutSceneManager::Instance()->IsInCutscene())
        Self().SetActive(false);
    else if (isTalking())
        Self().SetActive(true);
    else if (Self().IsActive())
        After(DelayBeforeHiding,
              [this]
              {
                  if (!isTalking())
                      Self().SetActive(false);
              });
}

void CommentatorsLookAtPlayerSetter::Describe(TypeOf<CommentatorsLookAtPlayerSetter>& type)
{
    type.Field("DontLookAtPlayer", &CommentatorsLookAtPlayerSetter::DontLookAtPlayer).IncludeInLevelEditor();
    type.Field("CommentatorAnimators", &CommentatorsLookAtPlayerSetter::CommentatorAnimators);
}

void CommentatorsLookAtPlayerSetter::OnStarted()
{
    if (!GameFlowManager::Instance()->IsInEditorMode())
        for (const Ref<CommentatorAnimator>& each : CommentatorAnimators)
            each->DontLookAtPlayer = DontLookAtPlayer;
}

void ZerozevidizoDeskSetter::Describe(TypeOf<ZerozevidizoDeskSetter>& type)
{
    type.Field("ZerozevidizoHasDesk", &ZerozevidizoDeskSetter::ZerozevidizoHasDesk).IncludeInLevelEditor();
    type.Field("ZerozevidizoAnimator", &ZerozevidizoDeskSetter::ZerozevidizoAnimator);
}

void ZerozevidizoDeskSetter::OnStarted()
{
    refresh();
    if (ObjectPlacedInLevel* placed = FindAbove<ObjectPlacedInLevel>();
        placed && GameFlowManager::Instance()->IsInEditorMode())
        placed->AddValueChangedListener(
            ObjectPlacedInLevel::FieldListener(this, &ZerozevidizoDeskSetter::onValueChanged));
}

void ZerozevidizoDeskSetter::refresh() { ZerozevidizoAnimator->SetBool("HasDesk", ZerozevidizoHasDesk); }

} // namespace tarnwick
