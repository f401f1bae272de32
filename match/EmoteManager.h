#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/EmoteChoices.h"
#include "core/util/MinMaxRange.h"
#include <map>

namespace tarnwick
{

class FirstPersonMover;
class Sprite;

/// One emote: what it looks like on the wheel, how it plays, and who may use it.
struct EmoteDefinition
{
    /// Also the id of its name in the texts; "Emote_" and the id is its animation.
    std::string EmoteID;
    std::shared_ptr<Sprite> ImageSprite;
    bool HasLegsAnimation = false;
    /// It ends when the robot walks.
    bool StopOnMove = false;
    /// Empty: everybody has it.
    std::string LockedByAchievementID;
    /// Only those have it whom the backend names.
    bool LockedByExclusivePlayerAssignment = false;

    static void Describe(TypeOf<EmoteDefinition>& type);

    std::string GetDisplayName() const;
    bool IsLocked() const;
    /// Whether the local player may know of it.
    bool IsVisible() const;
    /// An order for lists: those that can be used first, and then by id.
    static bool CompareByUnlockedStatus(const EmoteDefinition* emote1, const EmoteDefinition* emote2);
};

/// Knows all emotes and their voices. Peers name an emote by its place in the catalogue, so new ones go to the end.
class EmoteManager : public Singleton<EmoteManager, EmoteChoices>
{
public:
    /// The first stands for none.
    std::vector<EmoteDefinition> Emotes;
    /// Of a new player's wheel.
    int MaxNumActiveEmotes = 0;
    /// One more than there are voices: they are counted from 1.
    int NumVoiceAlternatives = 0;
    MinMaxRange PitchLimits;
    /// For emotes without a picture.
    std::shared_ptr<Sprite> DefaultImageSprite;

    static void Describe(TypeOf<EmoteManager>& type);

    void Initialize();

    // Each may be none.
    const EmoteDefinition* GetEmote(int emoteIndex) const;
    const EmoteDefinition* GetEmoteByID(const std::string& emoteId) const;
    const EmoteDefinition* GetEmoteUnlockedByAchievement(const std::string& achievementID) const;

    std::vector<const EmoteDefinition*> GetAllEmotes() const;
    /// Those on the player's wheel, in their order.
    std::vector<const EmoteDefinition*> GetActiveEmoteDefinitions() const;
    /// All others that he may know of.
    std::vector<const EmoteDefinition*> GetInactiveEmoteDefinitions() const;
    /// Whether that player may show it to others.
    bool IsEmoteAvailableToPlayer(const std::string& playfabID, int emoteIndex) const;

    bool AreEmotesValid(const std::vector<std::string>& emoteIDs) const override;
    std::vector<std::string> GetDefaultSelectedEmoteIDs() const override;
    int GetRandomVoiceID() const override;
    float GetRandomPitch() const override { return PitchLimits.GetRandomValue(); }
    /// Something that this voice says with an emote; empty when it never says anything.
    std::string GetRandomEmoteSpeechSequence(int voiceID) const;

    void TriggerEmoteForLocalPlayer(const EmoteDefinition& emoteDefinition) const;
    void TriggerEmoteForPlayer(FirstPersonMover* player, const EmoteDefinition& emoteDefinition) const;

private:
    std::map<std::string, const EmoteDefinition*> _achievementIDToEmoteDictionary;
};

} // namespace tarnwick
