#include "match/EmoteManager.h"
#include "ai/CharacterTracker.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Sprite.h"
#include "flow/GameplayAchievementManager.h"
#include "online/PlayFabPlayerDataManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

// --- One emote ---

void EmoteDefinition::Describe(TypeOf<EmoteDefinition>& type)
{
    type.Field("EmoteID", &EmoteDefinition::EmoteID);
    type.Field("ImageSprite", &EmoteDefinition::ImageSprite);
    type.Field("HasLegsAnimation", &EmoteDefinition::HasLegsAnimation);
    type.Field("StopOnMove", &EmoteDefinition::StopOnMove);
    type.Field("LockedByAchievementID", &EmoteDefinition::LockedByAchievementID);
    type.Field("LockedByExclusivePlayerAssignment", &EmoteDefinition::LockedByExclusivePlayerAssignment);
}

std::string EmoteDefinition::GetDisplayName() const
{
    return LocalizationManager::Instance()->GetTranslatedString(EmoteID);
}

bool EmoteDefinition::IsLocked() const
{
    return !LockedByAchievementID.empty() &&
           !GameplayAchievementManager::Instance()->HasUnlockedAchievement(LockedByAchievementID);
}

bool EmoteDefinition::IsVisible() const
{
    return !LockedByExclusivePlayerAssignment ||
           PlayFabPlayerDataManager::Instance()->IsPlayerExclusiveEmoteUnlocked(EmoteID);
}

bool EmoteDefinition::CompareByUnlockedStatus(const EmoteDefinition* emote1, const EmoteDefinition* emote2)
{
    const bool isLocked1 = emote1->IsLocked(), isLocked2 = emote2->IsLocked();
    return isLocked1 != isLocked2 ? isLocked2 : LowerCase(emote1->EmoteID) < LowerCase(emote2->EmoteID);
}

// --- All of them ---

void EmoteManager::Describe(TypeOf<EmoteManager>& type)
{
    type.Field("Emotes", &EmoteManager::Emotes);
    type.Field("MaxNumActiveEmotes", &EmoteManager::MaxNumActiveEmotes);
    type.Field("NumVoiceAlternatives", &EmoteManager::NumVoiceAlternatives);
    type.Field("PitchLimits", &EmoteManager::PitchLimits);
    type.Field("DefaultImageSprite", &EmoteManager::DefaultImageSprite);
}

void EmoteManager::Initialize()
{
    _achievementIDToEmoteDictionary.clear();
    for (const EmoteDefinition* emote : GetAllEmotes())
        if (!emote->LockedByAchievementID.empty())
            _achievementIDToEmoteDictionary[emote->LockedByAchievementID] = emote;
}

const EmoteDefinition* EmoteManager::GetEmote(int emoteIndex) const
{
    return emoteIndex >= 1 && emoteIndex < static_cast<int>(Emotes.size()) ? &Emotes[static_cast<size_t>(emoteIndex)]
                                                                           : nullptr;
}

const EmoteDefinition* EmoteManager::GetEmoteByID(const std::string& emoteId) const
{
    const auto found = std::ranges::find(Emotes, emoteId, &EmoteDefinition::EmoteID);
    return found == Emotes.end() ? nullptr : &*found;
}

const EmoteDefinition* EmoteManager::GetEmoteUnlockedByAchievement(const std::string& achievementID) const
{
    const auto found = _achievementIDToEmoteDictionary.find(achievementID);
    return found == _achievementIDToEmoteDictionary.end() ? nullptr : found->second;
}

std::vector<const EmoteDefinition*> EmoteManager::GetAllEmotes() const
{
    std::vector<const EmoteDefinition*> all;
    for (size_t i = 1; i < Emotes.size(); ++i)
        all.push_back(&Emotes[i]);
    return all;
}

std::vector<const EmoteDefinition*> EmoteManager::GetActiveEmoteDefinitions() const
{
    std::vector<const EmoteDefinition*> active;
    for (const std::string& id : SettingsManager::Instance()->GetSelectedEmoteIDs())
        if (const EmoteDefinition* emote = GetEmoteByID(id); emote && emote->IsVisible())
            active.push_back(emote);
    return active;
}

std::vector<const EmoteDefinition*> EmoteManager::GetInactiveEmoteDefinitions() const
{
    const std::vector<std::string> selected = SettingsManager::Instance()->GetSelectedEmoteIDs();
    std::vector<const EmoteDefinition*> inactive;
    for (const EmoteDefinition& emote : Emotes)
        if (!emote.EmoteID.empty() && emote.IsVisible() && std::ranges::count(selected, emote.EmoteID) == 0)
            inactive.push_back(&emote);
    std::ranges::sort(inactive, EmoteDefinition::CompareByUnlockedStatus);
    return inactive;
}

bool EmoteManager::IsEmoteAvailableToPlayer(const std::string& playfabID, int emoteIndex) const
{
    const EmoteDefinition* emote = GetEmote(emoteIndex);
    if (!emote || Trim(playfabID).empty())
        return false;
    return !emote->LockedByExclusivePlayerAssignment ||
           PlayFabPlayerDataManager::Instance()->IsPlayerExclusiveEmoteUnlocked(playfabID, emote->EmoteID);
}

bool EmoteManager::AreEmotesValid(const std::vector<std::string>& emoteIDs) const
{
    return std::ranges::all_of(emoteIDs, [this](const std::string& id) { return GetEmoteByID(id) != nullptr; });
}

std::vector<std::string> EmoteManager::GetDefaultSelectedEmoteIDs() const
{
    std::vector<std::string> selected;
    for (const EmoteDefinition& emote : Emotes)
        if (!emote.EmoteID.empty() && static_cast<int>(selected.size()) < MaxNumActiveEmotes)
            selected.push_back(emote.EmoteID);
    return selected;
}

// --- Voices ---

int EmoteManager::GetRandomVoiceID() const { return Chance().Int(1, NumVoiceAlternatives); }

std::string EmoteManager::GetRandomEmoteSpeechSequence(int voiceID) const
{
    std::vector<std::string> candidates;
    for (const EmoteDefinition& emote : Emotes)
    {
        const std::string name = "PlayerEmote_Voice" + std::to_string(voiceID) + "_" + emote.EmoteID + "-1";
        if (!emote.EmoteID.empty() && SpeechAudioManager::Instance()->HasSpeechWithNameVariant(name))
            candidates.push_back(name);
    }
    return candidates.empty() ? "" : Chance().Pick(candidates);
}

// --- Playing one ---

void EmoteManager::TriggerEmoteForLocalPlayer(const EmoteDefinition& emoteDefinition) const
{
    TriggerEmoteForPlayer(CharacterTracker::Instance()->GetPlayerRobot(), emoteDefinition);
}

void EmoteManager::TriggerEmoteForPlayer(FirstPersonMover* player, const EmoteDefinition& emoteDefinition) const
{
    if (!player || !player->IsAttachedAndAlive())
        return;
    const auto place = std::ranges::find(Emotes, emoteDefinition.EmoteID, &EmoteDefinition::EmoteID);
    player->SetActiveEmoteIndex(place == Emotes.end() ? -1 : static_cast<int>(place - Emotes.begin()));
}

} // namespace tarnwick
