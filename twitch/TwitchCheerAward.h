#pragma once
#include "core/util/WeightedRandomPicker.h"

namespace tarnwick
{

class Sprite;

enum class TwitchCheerAwardType
{
    None,
    Armor,
    Clone,
    SkillPoint,
    Ally,
    /// Shown, but nothing comes of it.
    Bombs
};

/// What a cheer bot may leave to the player.
struct TwitchCheerAward : Weighted
{
    TwitchCheerAwardType AwardType = TwitchCheerAwardType::None;
    std::shared_ptr<Sprite> ImageSprite;
    /// The second one counts while the player has little use for it.
    int DefaultWeight = 0, ReducedWeight = 0;
    /// A sequence of the speech sheets.
    std::string DialogueID;

    static void Describe(TypeOf<TwitchCheerAward>& type);
    int GetWeight() const override;
};

} // namespace tarnwick
