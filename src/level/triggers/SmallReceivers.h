#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class Character;

/// Kills the selected kinds of robots. Does so only on the server.
class KillAllRobots : public SimpleTriggerReceiver
{
public:
    /// All robots that are not on the player's team, including neutral ones.
    bool KillEnemies = false;
    bool KillAllies = false, KillClones = false, KillPlayers = false;
    /// Spares robots whose AI is disabled.
    bool IgnoreAIDisabledBots = false;
    bool ExplodeTargets = false;

    static void Describe(TypeOf<KillAllRobots>& type);
    void KillThem();

protected:
    void activateFromTrigger() override { KillThem(); }

private:
    bool isTarget(const Character& robot) const;
};

/// Plays, fades and stops a music track from the library.
class LevelEditorPlayMusic : public SimpleTriggerReceiver, public IDropdownOptions
{
public:
    std::string MusicTrack;
    bool LoopMusic = true;
    float FadeInDuration = 0, FadeOutDuration = 0;

    static void Describe(TypeOf<LevelEditorPlayMusic>& type);
    void PlayMusic();
    void FadeOutMusic();
    void StopAllMusic();

    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) override;
    bool ShouldShowDropdownOptions(const std::string& fieldName) override { return HasDropDownForValue(fieldName); }
    bool HasDropDownForValue(const std::string& fieldName) override { return fieldName == "MusicTrack"; }

protected:
    void activateFromTrigger() override { PlayMusic(); }
};

/// Shakes the player's camera.
class LevelEditorScreenShaker : public SimpleTriggerReceiver
{
public:
    float ShakeAmount = 0.1f, ShakeDuration = 0.3f;

    static void Describe(TypeOf<LevelEditorScreenShaker>& type);
    void ShakeScreen();

protected:
    void activateFromTrigger() override { ShakeScreen(); }
};

/// Starts a sequence of spoken lines.
class TriggeredSpeechSequence : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
    std::string StartTriggers;
    std::string DialogueID;
    bool QueueIfTalking = false;
    float Delay = 0;

    static void Describe(TypeOf<TriggeredSpeechSequence>& type);

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(StartTriggers, option);
    }
    bool HasOptions(const std::string& fieldName) override { return fieldName == "StartTriggers"; }
    void OnStarted() override { bindToZonesInPlay(StartTriggers); }
};

} // namespace tarnwick
