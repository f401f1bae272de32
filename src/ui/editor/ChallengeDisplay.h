#pragma once

#include "editor/challenges/ChallengeDefinition.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Button;
class Image;
class Label;
class UIColorSwapper;

/// The card of a challenge: what it asks for, and either what there is to win or that it has been won.
class ChallengeDisplay : public Component
{
public:
    Ref<Label> NameLabel, DescriptionLabel, RewardLabel, CompletedLabel;
    Ref<Object> RewardPanel;
    Ref<Image> ChallengeImage;
    Colour TrophyRewardTextColor = Colour::White();
    Ref<Button> PlayButton;
    /// They switch to colour 0 when the challenge has been won.
    std::vector<Ref<UIColorSwapper>> CompleteColorSwappers;

    static void Describe(TypeOf<ChallengeDisplay>& type);

    void Populate(const ChallengeDefinition& challengeDefinition, bool isCoop, bool isPrivateCoop);
    /// Continues the run if the player has left one unfinished.
    void OnPlayButtonClicked();

private:
    void showReward(const struct CharacterModelCustomizationEntry* skin);

    ChallengeDefinition _challengeDefinition;
    bool _isCoop = false, _isPrivateCoop = false;
};

} // namespace tarnwick
