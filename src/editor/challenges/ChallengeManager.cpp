#include "editor/challenges/ChallengeManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "engine/session/Session.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/TimeAttackManager.h"
#include "flow/records/GameDataManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "online/MultiplayerMatchmakingManager.h"

namespace tarnwick
{

namespace
{
constexpr std::string_view fileName = "ChallengeData";

std::vector<std::string> idsOf(const std::vector<ChallengeDefinition>& challenges)
{
    std::vector<std::string> ids;
    for (const ChallengeDefinition& challenge : challenges)
        ids.push_back(challenge.ChallengeID);
    return ids;
}

const ChallengeDefinition* withID(const std::vector<ChallengeDefinition>& challenges, const std::string& id)
{
    const auto found = std::ranges::find(challenges, id, &ChallengeDefinition::ChallengeID);
    return found == challenges.end() ? nullptr : &*found;
}
} // namespace

void ChallengeData::Describe(TypeOf<ChallengeData>& type)
{
    type.Field("ChallengeID", &ChallengeData::ChallengeID);
    type.Field("HasBeatenChallenge", &ChallengeData::HasBeatenChallenge);
}

void ChallengeManager::Describe(TypeOf<ChallengeManager>& type)
{
    type.Field("Challenges", &ChallengeManager::Challenges);
    type.Field("CoopChallenges", &ChallengeManager::CoopChallenges);
    type.Field("ChallengeVictoryCameraRotationSpeed", &ChallengeManager::ChallengeVictoryCameraRotationSpeed);
    type.Field("UpgradesThatCountAsWeapons", &ChallengeManager::UpgradesThatCountAsWeapons);
}

void ChallengeManager::Initialize()
{
    if (DataRepository::Instance()->TryLoad(fileName, _challengeDataDictionary))
        return;
    _challengeDataDictionary.clear();
    saveData();
}

void ChallengeManager::saveData() const { DataRepository::Instance()->Save(_challengeDataDictionary, fileName); }

void ChallengeManager::EnsureAllChallengesHaveSaveFiles()
{
    // The current challenge must be set, because a new run starts with its upgrades.
    for (const ChallengeDefinition& challenge : Challenges)
    {
        _currentChallenge = challenge;
        GameDataManager::Instance()->EnsureChallengeDataHasFiles(challenge.ChallengeID);
    }
    _currentChallenge.reset();
}

// --- Starting ---

void ChallengeManager::StartChallenge(const ChallengeDefinition& challengeDefinition, bool resetGameData)
{
    _currentChallenge = challengeDefinition;
    GameFlowManager::Instance()->StartChallengeGame(resetGameData);
    // Players who continue beyond the goal do not win a second time.
    _hasBeatenChallengeThisPlayThrough = hasReachedGoal();
    if (HasGameplayModifier(GameplayModifierType::TimeAttack))
        GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::LevelSpawned, this,
                                                             &ChallengeManager::createClock);
}

void ChallengeManager::createClock()
{
    if (TimeAttackManager* ofRunBefore = TimeAttackManager::Instance())
        ofRunBefore->Self().Destroy();
    TheSession().Instantiate(EntityTemplateTable::TimeAttackManager);
}

void ChallengeManager::findCoopMatch(GameRequestType kind, const std::vector<std::string>& challengeIDs) const
{
    GameRequest request;
    request.GameType = kind;
    request.ChallengeIDsToInclude = challengeIDs;
    request.ChallengeIDsToExclude = idsOf(CoopChallenges);
    std::erase_if(request.ChallengeIDsToExclude,
                  [&](const std::string& id) { return std::ranges::find(challengeIDs, id) != challengeIDs.end(); });
    MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(request);
}

void ChallengeManager::CreatePrivateCoopChallenge(const std::string& challengeID)
{
    findCoopMatch(GameRequestType::CoopChallengeInviteCreate, {challengeID});
}

void ChallengeManager::JoinPublicCoopChallenge(const std::string& challengeID)
{
    findCoopMatch(GameRequestType::RandomCoopChallenge, {challengeID});
}

void ChallengeManager::JoinRandomPublicCoopChallenge(bool onlyUndefeated)
{
    std::vector<std::string> ids = idsOf(CoopChallenges);
    std::erase_if(ids, [&](const std::string& id) { return onlyUndefeated && HasCompletedChallenge(id); });
    findCoopMatch(GameRequestType::RandomCoopChallenge, ids);
}

std::string ChallengeManager::GetCoopChallengeIDRequestedByClient() const
{
    const GameRequest* request = MultiplayerMatchmakingManager::LastDuelRequest();
    return request && !request->ChallengeIDsToInclude.empty()
               ? App::Current().Chance.Pick(request->ChallengeIDsToInclude)
               : "";
}

void ChallengeManager::SetActiveCoopChallenge(const std::string& challengeID)
{
    const ChallengeDefinition* chosen = withID(CoopChallenges, challengeID);
    _currentChallenge = chosen ? std::optional(*chosen) : std::nullopt;
    _hasBeatenChallengeThisPlayThrough = false;
    DispatchEvent(GlobalEvents::CoopChallengeUpdated);
    if (HasGameplayModifier(GameplayModifierType::TimeAttack) && TheSession().IsServer())
        createClock();
}

// --- All challenges ---

const ChallengeDefinition* ChallengeManager::GetChallengeDefinition(const std::string& challengeID) const
{
    const ChallengeDefinition* alone = withID(Challenges, challengeID);
    return alone ? alone : withID(CoopChallenges, challengeID);
}

std::string ChallengeManager::GetChallengeName(const std::string& challengeID) const
{
    const ChallengeDefinition* challenge = GetChallengeDefinition(challengeID);
    if (!challenge)
        throw std::invalid_argument("There is no challenge " + challengeID);
    return LocalizationManager::Instance()->GetTranslatedString(challenge->ChallengeName);
}

bool ChallengeManager::IsChallengeEndless(const std::string& challengeID) const
{
    const ChallengeDefinition* challenge = GetChallengeDefinition(challengeID);
    return challenge && challenge->UseEndlessLevels;
}

bool ChallengeManager::HasCompletedChallenge(const std::string& challengeID) const
{
    const auto found = _challengeDataDictionary.find(challengeID);
    return found != _challengeDataDictionary.end() && found->second.HasBeatenChallenge;
}

bool ChallengeManager::HasCompletedAllCoopChallenges() const
{
    return std::ranges::all_of(CoopChallenges,
                               [this](const auto& one) { return HasCompletedChallenge(one.ChallengeID); });
}

std::vector<Object*> ChallengeManager::GetTrophyTemplatesForCompletedChallenges() const
{
    std::vector<Object*> trophies;
    for (const ChallengeDefinition& challenge : Challenges)
        if (challenge.TrophyTemplate && HasCompletedChallenge(challenge.ChallengeID))
            trophies.push_back(challenge.TrophyTemplate);
    return trophies;
}

bool ChallengeManager::IsUpgradeAWeapon(UpgradeType upgradeType) const
{
    return std::ranges::find(UpgradesThatCountAsWeapons, upgradeType) != UpgradesThatCountAsWeapons.end();
}

// --- The current challenge ---

const ChallengeDefinition& ChallengeManager::current() const
{
    if (!_currentChallenge)
        throw std::logic_error("No challenge is being played");
    return *_currentChallenge;
}

int ChallengeManager::GetChallengeStartClones() const
{
    if (!_currentChallenge)
        return 0;
    const auto& start = _currentChallenge->AdditionalStartUpgrades;
    const auto clones = std::ranges::find(start, UpgradeType::Clone, &UpgradeTypeAndLevel::UpgradeType);
    return clones == start.end() ? 0 : clones->Level;
}

bool ChallengeManager::IsOnLastLevelOfChallenge() const
{
    return _currentChallenge && !_currentChallenge->UseEndlessLevels && LevelManager::Instance()->IsOnLastLevelsInSet();
}

int ChallengeManager::GetCurrentChallengeNumLevelsToBeat() const
{
    if (current().VictoryOnWinningNumLevels > 0)
        return current().VictoryOnWinningNumLevels;
    if (current().VictoryOnReachedEndlessDifficulty != DifficultyTier::None)
        return EndlessModeManager::Instance()->GetNumLevelsToBeatToStartDifficultyTier(
            current().VictoryOnReachedEndlessDifficulty);
    return LevelManager::Instance()->CountOfLevelsInSet();
}

std::vector<UpgradeTypeAndLevel> ChallengeManager::GetStartUpgrades() const
{
    if (!_currentChallenge)
        return {};
    std::vector<UpgradeTypeAndLevel> upgrades = _currentChallenge->AdditionalStartUpgrades;
    if (!_currentChallenge->RandomStartUpgrade.empty())
        upgrades.push_back(App::Current().Chance.Pick(_currentChallenge->RandomStartUpgrade));
    return upgrades;
}

// --- Winning ---

/// True if the goal in the definition has been reached. The end of a list of levels is not such a goal.
bool ChallengeManager::hasReachedGoal() const
{
    const DifficultyTier tier = current().VictoryOnReachedEndlessDifficulty;
    const int levels = current().VictoryOnWinningNumLevels;
    return (tier != DifficultyTier::None && EndlessModeManager::Instance()->HasReached(tier)) ||
           (levels > 0 && LevelManager::Instance()->GetNumberOfLevelsWon() >= levels);
}

bool ChallengeManager::HasJustCompletedChallenge() const
{
    if (!_currentChallenge || _hasBeatenChallengeThisPlayThrough)
        return false;
    return _currentChallenge->UseEndlessLevels ? hasReachedGoal() : LevelManager::Instance()->HasBeatenAllLevelsInSet();
}

void ChallengeManager::markBeaten(const std::string& challengeID)
{
    _challengeDataDictionary[challengeID] = {.ChallengeID = challengeID, .HasBeatenChallenge = true};
}

void ChallengeManager::MarkChallengeComplete()
{
    markBeaten(GetCurrentChallengeID());
    saveData();
    _hasBeatenChallengeThisPlayThrough = true;
    DispatchEvent(GlobalEvents::ChallengeCompleted);
}

void ChallengeManager::MarkAllChallengesComplete()
{
    for (const ChallengeDefinition& challenge : Challenges)
        markBeaten(challenge.ChallengeID);
    saveData();
    DispatchEvent(GlobalEvents::ChallengeCompleted);
}

} // namespace tarnwick
