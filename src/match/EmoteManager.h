#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/EmoteChoices.h"
#include "core/util/MinMaxRange.h"
#include <map>

namespace tarnwick
{

class FirstPersonMover;
class Sprite;

/// An emote: its picture on the wheel, how it plays, and who can use it.
struct EmoteDefinition
{
    /// Also the text id of its name. The animation is called "Emote_" plus this id.
    std::string EmoteID;
    std::shared_ptr<Sprite> ImageSprite;
    bool HasLegsAnimation = false;
    /// If true, the emote ends when the robot moves.
    bool StopOnMove = false;
    /// Empty if everyone has the emote.
    std::string LockedByAchievementID;
    /// If true, only players listed by the backend have the emote.
    bool LockedByExclusivePlayerAssignment = false;

    static void Describe(TypeOf<EmoteDefinition>& type);

    std::string GetDisplayName() const;
    bool IsLocked() const;
    /// True if the local player may know that the emote exists.
    bool IsVisible() const;
    /// Sort order for lists: unlocked emotes first, then by id.
    static bool CompareByUnlockedStatus(const EmoteDefinition* emote1, const EmoteDefinition* emote2);
};

/// Manages all emotes and their voices. Peers identify an emote by its index in the catalogue, so new ones must be
/// added at the end.
class EmoteManager : public Singleton<EmoteManager, EmoteChoices>
{
public:
    /// The first entry means "no emote".
    std::vector<EmoteDefinition> Emotes;
    /// The number of emotes on a new player's wheel.
    int MaxNumActiveEmotes = 0;
    /// The number of voices plus one, because voice ids start at 1.
    int NumVoiceAlternatives = 0;
    MinMaxRange PitchLimits;
    /// For emotes without a picture.
    std::shared_ptr<Sprite> DefaultImageSprite;

    static void Describe(TypeOf<EmoteManager>& type);

    void Initialize();

    // These return null if there is no such emote.
    const EmoteDefinition* GetEmote(int emoteIndex) const;
    const EmoteDefinition* GetEmoteByID(const std::string& emoteId) const;
    const EmoteDefinition* GetEmoteUnlockedByAchievement(const std::string& achievementID) const;

    std::vector<const EmoteDefinition*> GetAllEmotes() const;
    /// The emotes on the player's wheel, in their order.
    std::vector<const EmoteDefinition*> GetActiveEmoteDefinitions() const;
    /// All other emotes that the player may know of.
    std::vector<const EmoteDefinition*> GetInactiveEmoteDefinitions() const;
    /// True if this player can use the emote in a match.
    bool IsEmoteAvailableToPlayer(const std::string& playfabID, int emoteIndex) const;

    bool AreEmotesValid(const std::vector<std::string>& emoteIDs) const override;
    std::vector<std::string> GetDefaultSelectedEmoteIDs() const override;
    int GetRandomVoiceID() const override;
    float GetRandomPitch() const override { return PitchLimits.GetRandomValue(); }
    /// Returns a random sequence that this voice has for an emote; empty if it has none.
    std::string GetRandomEmoteSpeechSequence(int voiceID) const;

    void TriggerEmoteForLocalPlayer(const EmoteDefinition& emoteDefinition) const;
    void TriggerEmoteForPlayer(FirstPersonMover* player, const EmoteDefinition& emoteDefinition) const;

private:
    std::map<std::string, const EmoteDefinition*> _achievementIDToEmoteDictionary;
};

} // namespace tarnwick
