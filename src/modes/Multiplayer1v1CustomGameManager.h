#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include <optional>

namespace tarnwick
{

class ClientCustomize1v1GameEvent;

/// The settings of a private duel.
struct Multiplayer1v1CustomGameSettings
{
    /// The number of clones of each player.
    int StartClones = 0;
    int StartSkillPoints = 0;
    /// Given to a player who has died.
    int SkillPointsPerDeath = 0;

    Multiplayer1v1CustomGameSettings() = default;
    explicit Multiplayer1v1CustomGameSettings(const ClientCustomize1v1GameEvent& customizeEvent);
    static void Describe(TypeOf<Multiplayer1v1CustomGameSettings>& type);
};

/// Stores the settings that the host of a private duel has chosen: on the host's machine for the next duel, and on the
/// server for the current one.
class Multiplayer1v1CustomGameManager : public Singleton<Multiplayer1v1CustomGameManager>
{
public:
    // The highest values that a host can choose.
    static constexpr int MostClones = 10, MostSkillPoints = 20, MostSkillPointsPerDeath = 5;

    int DefaultStartSkillPoints = 0, DefaultSkillPointsPerDeath = 0, DefaultClones = 0;

    static void Describe(TypeOf<Multiplayer1v1CustomGameManager>& type);
    void Initialize();

    // The host's last choices. Changes are saved immediately.
    int GetSavedStartSkillPoints() const { return _savedHostGameSettings.StartSkillPoints; }
    int GetSavedSkillPointsPerDeath() const { return _savedHostGameSettings.SkillPointsPerDeath; }
    int GetSavedStartClones() const { return _savedHostGameSettings.StartClones; }
    void SetSavedStartSkillPoints(int value) { save(_savedHostGameSettings.StartSkillPoints, value); }
    void SetSkillPointsPerDeath(int value) { save(_savedHostGameSettings.SkillPointsPerDeath, value); }
    void SetSavedStartClones(int value) { save(_savedHostGameSettings.StartClones, value); }

    // On the server.
    /// Handles the host's settings. Ignored once the players have been equipped.
    void ProcessClientCustomizationEvent(const ClientCustomize1v1GameEvent& customizeEvent);
    /// Values outside the valid range are clamped.
    void SetServerCustomGameSettings(const Multiplayer1v1CustomGameSettings& settings);
    bool HasReceivedCustomServerSettings() const { return _serverGameSettings.has_value(); }
    int GetStartClones() const { return _serverGameSettings ? _serverGameSettings->StartClones : DefaultClones; }
    int GetStartSkillPoints() const
    {
        return _serverGameSettings ? _serverGameSettings->StartSkillPoints : DefaultStartSkillPoints;
    }
    int GetSkillPointsPerDeath() const
    {
        return _serverGameSettings ? _serverGameSettings->SkillPointsPerDeath : DefaultSkillPointsPerDeath;
    }

private:
    void save(int& setting, int value);

    Multiplayer1v1CustomGameSettings _savedHostGameSettings;
    std::optional<Multiplayer1v1CustomGameSettings> _serverGameSettings;
};

} // namespace tarnwick
