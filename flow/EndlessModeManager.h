#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Sprite;
struct DropdownOption;

/// One step in which an endless run grows harder.
struct EndlessTierDescription
{
    DifficultyTier Tier = DifficultyTier::None;
    /// The id of its name among the texts.
    std::string TierDescription;
    Colour TextColor = Colour::White();
    /// How many levels it lasts; -1 for ever.
    int NumRounds = 0;
    std::shared_ptr<Sprite> LabelSprite;

    static void Describe(TypeOf<EndlessTierDescription>& type);
};

/// Knows the tiers of endless runs: the levels that were won decide the tier, and the tier the next level.
class EndlessModeManager : public Singleton<EndlessModeManager>
{
public:
    /// In the order of play; the last one lasts for ever.
    std::vector<EndlessTierDescription> TierDescriptions;

    static void Describe(TypeOf<EndlessModeManager>& type);

    /// None, and an error, beyond the end of the table.
    const EndlessTierDescription* GetNextLevelDifficultyTierDescription(int numLevelsWon) const;
    DifficultyTier GetNextLevelDifficultyTier(int numLevelsWon) const;
    /// In a playtest, that of the level.
    DifficultyTier GetCurrentDifficultyTier() const;
    const EndlessTierDescription* GetCurrentDifficultyDescription() const;
    const EndlessTierDescription* GetTierDescriptionFromTier(DifficultyTier currentTier) const;
    /// 0, and an error, for one that is not in the table.
    int GetNumLevelsToBeatToStartDifficultyTierDescription(const EndlessTierDescription& endlessTierDescription) const;
    int GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier difficultyTier) const;
    bool HasReached(DifficultyTier tierInQuestion) const { return GetCurrentDifficultyTier() >= tierInQuestion; }
    bool HasCompleted(DifficultyTier tierInQuestion) const { return GetCurrentDifficultyTier() > tierInQuestion; }
    bool IsCurrentLevelFirstInDifficultyTier() const;

    // By their places in the table; -1 and None for what is not there.
    int GetDifficultyIndex(DifficultyTier tier) const;
    DifficultyTier GetDifficultyTier(int index) const;
    std::vector<DropdownOption> GetDifficultyTierDropdownOptions() const;
};

} // namespace tarnwick
