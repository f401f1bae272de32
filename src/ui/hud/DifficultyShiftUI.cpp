#include "ui/hud/DifficultyShiftUI.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void DifficultyShiftUI::Describe(TypeOf<DifficultyShiftUI>& type)
{
    type.Base<GamePanel>();
    type.Field("DifficultyImage", &DifficultyShiftUI::DifficultyImage);
    type.Field("DifficultyLabel", &DifficultyShiftUI::DifficultyLabel);
    type.Field("BgGlow", &DifficultyShiftUI::BgGlow);
    type.Field("SoundDelay", &DifficultyShiftUI::SoundDelay).AtLeast(0);
    type.Method("OnAnimationFinished", &DifficultyShiftUI::OnAnimationFinished).ClipsMayCall();
}

void DifficultyShiftUI::ShowDifficultyShift()
{
    const EndlessTierDescription* tier = EndlessModeManager::Instance()->GetCurrentDifficultyDescription();
    if (!tier || std::exchange(_lastTierShown, tier->Tier) == tier->Tier)
        return;
    Self().SetActive(true);
    Find<Animator>()->Play("Intro");
    DifficultyLabel->Text = Translated(tier->TierDescription);
    DifficultyImage->Sprite = tier->LabelSprite;
    BgGlow->Tint = tier->TextColor;
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->DifficultyShiftHorn, SoundDelay);
    if (SpeechAudioManager& speech = *SpeechAudioManager::Instance(); !speech.IsAnyoneSpeaking())
    {
        speech.StopCurrentSequence();
        speech.PlaySequence("Difficulty" + EnumName(tier->Tier), true, SoundDelay + 1);
    }
    DispatchEvent(GlobalEvents::EndlessDifficultyShiftPresented);
}

void DifficultyShiftUI::Reset()
{
    _lastTierShown = DifficultyTier::None;
    Hide();
}

} // namespace tarnwick
