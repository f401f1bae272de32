#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

class Sprite;
struct DropdownOption;

/// One difficulty tier of an endless run.
struct EndlessTierDescription
{
    DifficultyTier Tier = DifficultyTier::None;
    /// The text id of its name.
    std::string TierDescription;
    Colour TextColor = Colour::White();
    /// How many levels it lasts; -1 for the rest of the run.
    int NumRounds = 0;
    std::shared_ptr<Sprite> LabelSprite;

    static void Describe(TypeOf<EndlessTierDescription>& type);
};

/// Manages the tiers of endless runs. The number of levels won determines the tier, and the tier determines the next
/// level.
class EndlessModeManager : public Singleton<EndlessModeManager>
{
public:
    /// In the order of play. The last one never ends.
    std::vector<EndlessTierDescription> TierDescriptions;

    static void Describe(TypeOf<EndlessModeManager>& type);

    /// Returns null and logs an error beyond the end of the table.
    const EndlessTierDescription* GetNextLevelDifficultyTierDescription(int numLevelsWon) const;
    DifficultyTier GetNextLevelDifficultyTier(int numLevelsWon) const;
    /// In a playtest, the tier of the level.
    DifficultyTier GetCurrentDifficultyTier() const;
    const EndlessTierDescription* GetCurrentDifficultyDescription() const;
    const EndlessTierDescription* GetTierDescriptionFromTier(DifficultyTier currentTier) const;
    /// Returns 0 and logs an error for a tier that is not in the table.
    int GetNumLevelsToBeatToStartDifficultyTierDescription(const EndlessTierDescription& endlessTierDescription) const;
    int GetNumLevelsToBeatToStartDifficultyTier(DifficultyTier difficultyTier) const;
    bool HasReached(DifficultyTier tierInQuestion) const { return GetCurrentDifficultyTier() >= tierInQuestion; }
    bool HasCompleted(DifficultyTier tierInQuestion) const { return GetCurrentDifficultyTier() > tierInQuestion; }
    bool IsCurrentLevelFirstInDifficultyTier() const;

    // Positions in the table. Returns -1 or None for anything that is not in it.
    int GetDifficultyIndex(DifficultyTier tier) const;
    DifficultyTier GetDifficultyTier(int index) const;
    std::vector<DropdownOption> GetDifficultyTierDropdownOptions() const;
};

} // namespace tarnwick
