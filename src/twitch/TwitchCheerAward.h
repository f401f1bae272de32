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
    /// Shown, but has no effect.
    Bombs
};

/// An award that a cheer bot may leave to the player.
struct TwitchCheerAward : Weighted
{
    TwitchCheerAwardType AwardType = TwitchCheerAwardType::None;
    std::shared_ptr<Sprite> ImageSprite;
    /// `ReducedWeight` is used while the award is of little use to the player.
    int DefaultWeight = 0, ReducedWeight = 0;
    /// The name of a sequence in the speech sheets.
    std::string DialogueID;

    static void Describe(TypeOf<TwitchCheerAward>& type);
    int GetWeight() const override;
};

} // namespace tarnwick
