/*
 * Shows one challenge on a card and starts it when play is pressed. Populate keeps the definition
 * and the two co-op flags, which showReward and OnPlayButtonClicked rely on, so it must run before
 * them. It then shows the card either as won or with its reward. For co-op, a robot skin can
 * supply both the picture and the reward text.
 */
#include "ui/editor/ChallengeDisplay.h"

#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/achievements/GameplayAchievement.h"
#include "match/MultiplayerCharacterCustomizationManager.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/UIColorSwapper.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// The robot skin that winning the challenge unlocks, or null.
const CharacterModelCustomizationEntry* skinUnlockedBy(const std::string& challengeID)
{
    // Goes from the challenge to its achievement and from there to the skin; either step may find
    // nothing.
    const GameplayAchievement* achievement =
        GameplayAchievementManager::Instance()->GetCompleteChallengeAchievement(challengeID);
    return achievement ? MultiplayerCharacterCustomizationManager::Instance()->GetCharacterModelUnlockedByAchievement(
                             achievement->AchievementID)
                       : nullptr;
}
} // namespace

void ChallengeDisplay::Describe(TypeOf<ChallengeDisplay>& type)
{
    using T = ChallengeDisplay;
    type.Field("NameLabel", &T::NameLabel);
    type.Field("DescriptionLabel", &T::DescriptionLabel);
    type.Field("RewardLabel", &T::RewardLabel);
    type.Field("CompletedLabel", &T::CompletedLabel);
    type.Field("RewardPanel", &T::RewardPanel);
    type.Field("ChallengeImage", &T::ChallengeImage);
    type.Field("TrophyRewardTextColor", &T::TrophyRewardTextColor);
    type.Field("PlayButton", &T::PlayButton);
    type.Field("CompleteColorSwappers", &T::CompleteColorSwappers);
    type.Method("OnPlayButtonClicked", &T::OnPlayButtonClicked);
}

void ChallengeDisplay::Populate(const ChallengeDefinition& challengeDefinition, bool isCoop, bool isPrivateCoop)
{
    _challengeDefinition = challengeDefinition;
    _isCoop = isCoop;
    _isPrivateCoop = isPrivateCoop;
    // A solo card gets no skin, even if the challenge has an achievement that unlocks one.
    const CharacterModelCustomizationEntry* skin = isCoop ? skinUnlockedBy(challengeDefinition.ChallengeID) : nullptr;
    NameLabel->Text = Translated(challengeDefinition.ChallengeName);
    DescriptionLabel->Text = Translated(challengeDefinition.ChallengeDescription);
    // A skin's picture takes the place of the challenge's own. If the chosen one is null, the
    // image keeps the picture it has.
    if (const auto& picture = skin ? skin->ImageSprite : challengeDefinition.ImageSprite)
        ChallengeImage->Sprite = picture;

    const bool isWon = ChallengeManager::Instance()->HasCompletedChallenge(challengeDefinition.ChallengeID);
    CompletedLabel->Self().SetActive(isWon);
    RewardPanel->SetActive(!isWon);
    if (isWon)
        for (const Ref<UIColorSwapper>& swapper : CompleteColorSwappers)
            swapper->SetColorIndex(0);
    else
        showReward(skin);
}

void ChallengeDisplay::showReward(const CharacterModelCustomizationEntry* skin)
{
    // The first match decides: an upgrade comes before anything else, then a solo card promises a
    // trophy. A co-op card names the skin or, without one, translates the text already on the
    // label.
    if (const UpgradeDescription* upgrade =
            UpgradeManager::Instance()->GetUpgradeUnlockedByChallenge(_challengeDefinition.ChallengeID))
        RewardLabel->Text = Translated(upgrade->UpgradeName);
    else if (!_isCoop)
    {
        RewardLabel->Text = Translated("A nice trophy!");
        RewardLabel->Tint = TrophyRewardTextColor;
    }
    else
        RewardLabel->Text =
            skin ? Format(Translated("skinOnCard"), Translated(skin->Name)) : Translated(RewardLabel->Text);
}

void ChallengeDisplay::OnPlayButtonClicked()
{
    ChallengeManager& challenges = *ChallengeManager::Instance();
    // The private flag counts only for co-op. A solo start passes the whole definition, co-op just
    // the ID.
    if (!_isCoop)
        challenges.StartChallenge(_challengeDefinition, false);
    else if (_isPrivateCoop)
        challenges.CreatePrivateCoopChallenge(_challengeDefinition.ChallengeID);
    else
        challenges.JoinPublicCoopChallenge(_challengeDefinition.ChallengeID);
}

} // namespace tarnwick
