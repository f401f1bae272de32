#include "modes/CoopCustomGameManager.h"
#include "core/persistence/DataRepository.h"
#include "flow/EndlessModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/ArenaCoopManager.h"
#include "net/schema/CustomGameEvents.h"

namespace tarnwick
{

namespace
{
constexpr const char* fileOfCoopSettings = "CoopCustomGameSettings";
}

CoopCustomGameSettings::CoopCustomGameSettings(const ClientCustomizeCoopGameEvent& customizeEvent)
    : StartingTier(EndlessModeManager::Instance()->GetDifficultyTier(customizeEvent.DifficultyTierIndex)),
      FriendlyFire(customizeEvent.FriendlyFire), StartSkillPoints(customizeEvent.StartSkillpoints)
{
}

void CoopCustomGameSettings::Describe(TypeOf<CoopCustomGameSettings>& type)
{
    type.Field("StartingTier", &CoopCustomGameSettings::StartingTier);
    type.Field("FriendlyFire", &CoopCustomGameSettings::FriendlyFire);
    type.Field("StartSkillPoints", &CoopCustomGameSettings::StartSkillPoints);
}

void CoopCustomGameSettings::WriteValuesTo(ClientCustomizeCoopGameEvent& customizeEvent) const
{
    customizeEvent.DifficultyTierIndex = EndlessModeManager::Instance()->GetDifficultyIndex(StartingTier);
    customizeEvent.FriendlyFire = FriendlyFire;
    customizeEvent.StartSkillpoints = StartSkillPoints;
}

void CoopCustomGameManager::Describe(TypeOf<CoopCustomGameManager>& type)
{
    type.Field("DefaultSettings", &CoopCustomGameManager::DefaultSettings);
}

void CoopCustomGameManager::Initialize()
{
    if (!DataRepository::Instance()->TryLoad(fileOfCoopSettings, _savedHostGameSettings))
        SaveHostSettings(DefaultSettings);
}

void CoopCustomGameManager::SaveHostSettings(const CoopCustomGameSettings& settings)
{
    _savedHostGameSettings = settings;
    DataRepository::Instance()->Save(_savedHostGameSettings, fileOfCoopSettings);
}

void CoopCustomGameManager::ProcessClientCustomizationEvent(const ClientCustomizeCoopGameEvent& customizeEvent)
{
    ArenaCoopManager* run = ArenaCoopManager::Instance();
    if (run && run->IsMatchStarted())
        return;
    CoopCustomGameSettings settings(customizeEvent);
    settings.StartSkillPoints = std::clamp(settings.StartSkillPoints, 0, MostSkillPoints);
    const bool isChallenge = MultiplayerMatchManager::Instance()->IsGameModeCoopChallengeInvite();
    if (isChallenge || settings.StartingTier == DifficultyTier::None)
        settings.StartingTier = DefaultSettings.StartingTier;
    if (isChallenge)
        settings.StartSkillPoints = DefaultSettings.StartSkillPoints;
    _serverGameSettings = settings;
    if (run)
        run->OnClientCustomizationEventReceived();
}

} // namespace tarnwick
