/*
 * Keeps two sets of duel settings that never mix. The host's choices are loaded once by Initialize
 * and written to a file at each change. The server's set stays empty until a client's event is
 * accepted, and until then the getters for the match return the defaults.
 */
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "core/persistence/DataRepository.h"
#include "modes/GameFlow1v1Manager.h"
#include "net/schema/CustomGameEvents.h"

namespace tarnwick
{

namespace
{
constexpr const char* fileOfDuelSettings = "Multiplayer1v1CustomGameSettings";
}

Multiplayer1v1CustomGameSettings::Multiplayer1v1CustomGameSettings(const ClientCustomize1v1GameEvent& customizeEvent)
    : StartClones(customizeEvent.StartClones), StartSkillPoints(customizeEvent.StartingSkillPoints),
      SkillPointsPerDeath(customizeEvent.SkillPointsPerDeath)
{
}

void Multiplayer1v1CustomGameSettings::Describe(TypeOf<Multiplayer1v1CustomGameSettings>& type)
{
    using T = Multiplayer1v1CustomGameSettings;
    type.Field("StartClones", &T::StartClones);
    type.Field("StartSkillPoints", &T::StartSkillPoints);
    type.Field("SkillPointsPerDeath", &T::SkillPointsPerDeath);
}

void Multiplayer1v1CustomGameManager::Describe(TypeOf<Multiplayer1v1CustomGameManager>& type)
{
    using T = Multiplayer1v1CustomGameManager;
    type.Field("DefaultStartSkillPoints", &T::DefaultStartSkillPoints).AtLeast(0);
    type.Field("DefaultSkillPointsPerDeath", &T::DefaultSkillPointsPerDeath).AtLeast(0);
    type.Field("DefaultClones", &T::DefaultClones).AtLeast(0);
}

void Multiplayer1v1CustomGameManager::Initialize()
{
    // The defaults only matter while no settings can be loaded; after that, the stored choices
    // win.
    if (DataRepository::Instance()->TryLoad(fileOfDuelSettings, _savedHostGameSettings))
        return;
    _savedHostGameSettings.StartSkillPoints = DefaultStartSkillPoints;
    _savedHostGameSettings.SkillPointsPerDeath = DefaultSkillPointsPerDeath;
    // Saving stores the whole struct, so the two values assigned above go into the same single
    // write.
    save(_savedHostGameSettings.StartClones, DefaultClones);
}

// The reference must point into _savedHostGameSettings, since that struct is what gets stored.
void Multiplayer1v1CustomGameManager::save(int& setting, int value)
{
    setting = value;
    DataRepository::Instance()->Save(_savedHostGameSettings, fileOfDuelSettings);
}

void Multiplayer1v1CustomGameManager::ProcessClientCustomizationEvent(const ClientCustomize1v1GameEvent& customizeEvent)
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    // Without a duel, or before it leaves NotStarted, nothing has been handed out yet, so the
    // settings can still be replaced.
    if (!duel || duel->IsProgress(MatchProgress1v1::NotStarted))
        SetServerCustomGameSettings(Multiplayer1v1CustomGameSettings(customizeEvent));
}

void Multiplayer1v1CustomGameManager::SetServerCustomGameSettings(const Multiplayer1v1CustomGameSettings& settings)
{
    // The whole assignment comes first because it gives the optional a value, which the lines
    // below access. They then limit each number: 15 clones become 10, and -3 become 0.
    _serverGameSettings = settings;
    _serverGameSettings->StartClones = std::clamp(settings.StartClones, 0, MostClones);
    _serverGameSettings->StartSkillPoints = std::clamp(settings.StartSkillPoints, 0, MostSkillPoints);
    _serverGameSettings->SkillPointsPerDeath = std::clamp(settings.SkillPointsPerDeath, 0, MostSkillPointsPerDeath);
}

} // namespace tarnwick
