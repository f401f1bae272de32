#include "story/triggers/StoryAnimationCalls.h"
#include "flow/GameModeManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "ui/GameUIRoot.h"
#include "ui/story/CreditsCrawlAnimation.h"
#include "ui/story/EndChapterPanel.h"

namespace tarnwick
{

namespace
{
void setProgress(MetagameProgress progress)
{
    if (GameModeManager::Is(GameMode::Story))
        MetagameProgressManager::Instance()->SetProgress(progress);
}
} // namespace

void AnimatedMetagameSetter::Describe(TypeOf<AnimatedMetagameSetter>& type)
{
    using T = AnimatedMetagameSetter;
    type.Method("Set9_ArrivedInBattlecruiser", &T::Set9_ArrivedInBattlecruiser).CallFromAnimation();
    type.Method("Set11_StartedSpaceCombat", &T::Set11_StartedSpaceCombat).CallFromAnimation();
    type.Method("Set12_DefeatedStoryMode", &T::Set12_DefeatedStoryMode).CallFromAnimation();
}

void AnimatedMetagameSetter::Set9_ArrivedInBattlecruiser() { setProgress(MetagameProgress::P8_SpawnedInBattleCruiser); }
void AnimatedMetagameSetter::Set11_StartedSpaceCombat() { setProgress(MetagameProgress::P11_StartedSpaceCombat); }
void AnimatedMetagameSetter::Set12_DefeatedStoryMode() { setProgress(MetagameProgress::P12_DefeatedStoryMode); }

void SetChapter4Completed::Describe(TypeOf<SetChapter4Completed>& type)
{
    type.Method("SetChapterCompleted", &SetChapter4Completed::SetChapterCompleted).CallFromAnimation();
    type.Method("ShowUIMenu", &SetChapter4Completed::ShowUIMenu).CallFromAnimation();
}

void SetChapter4Completed::SetChapterCompleted()
{
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
    setProgress(MetagameProgress::P10_ConqueredBattlecruiser);
}

void SetChapter4Completed::ShowUIMenu() { GameUIRoot::Instance()->EndChapter4Panel->Show(); }

void SetConsciousnessTransferCountFromAnimation::Describe(TypeOf<SetConsciousnessTransferCountFromAnimation>& type)
{
    using T = SetConsciousnessTransferCountFromAnimation;
    type.Field("ValueToSet", &T::ValueToSet).IncludeInLevelEditor({.MinValue = 0});
    type.Method("SetTheValue", &T::SetTheValue).CallFromAnimation();
}

void SetConsciousnessTransferCountFromAnimation::SetTheValue()
{
    GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(ValueToSet);
}

void LevelEditorShowCredits::Describe(TypeOf<LevelEditorShowCredits>& type)
{
    type.Method("ShowCredits", &LevelEditorShowCredits::ShowCredits).CallFromAnimation();
}

void LevelEditorShowCredits::ShowCredits()
{
    if (!GameModeManager::IsStoryChapter5())
        return;
    GameplayAchievementManager::Instance()->TryUnlockChapter5Insane();
    GameUIRoot::Instance()->CreditsCrawl->Show();
}

} // namespace tarnwick
