#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/session/Session.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "upgrades/UpgradeManager.h"

// Buying upgrades in a match, where only the server changes what a player has.

namespace tarnwick
{

namespace
{
/// Seconds. If the server has not confirmed a request by then, it never will.
constexpr float patienceWithServer = 5;
} // namespace

// --- A client ---

bool UpgradeManager::TryRequestMultiplayerUpgradeFromServer(const UpgradeDescription& upgradeDescription,
                                                            bool isRandomSelection)
{
    const UpgradeDescription& upgrade = upgradeDescription;
    const bool areRandom = ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::UpgradesAreRandom);
    if ((areRandom && !isRandomSelection) || _areUpgradeButtonsDisabled ||
        !CanUpgrade(upgrade, MultiplayerLoginManager::Instance()->GetLocalPlayFabIDForUpgrades()) ||
        IsWaitingForServerToConfirmUnlock(upgrade) ||
        !ClientSelectedUpgradeEvent::Post(GlobalTargets::Everyone, upgrade.UpgradeType, upgrade.Level))
        return false;
    _upgradesWaitingOnServerConfirmation.push_back(
        {{upgrade.UpgradeType, upgrade.Level}, Time().Now + patienceWithServer});
    After(patienceWithServer,
          [this] { forgetOrders([](const Order& order) { return order.EndOfPatience <= Time().Now; }); });
    DispatchEvent(GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged);
    return true;
}

bool UpgradeManager::IsWaitingForServerToConfirmUnlock(const UpgradeDescription& upgradeDescription) const
{
    const UpgradeTypeAndLevel wanted{upgradeDescription.UpgradeType, upgradeDescription.Level};
    return std::ranges::count(_upgradesWaitingOnServerConfirmation, wanted, &Order::Upgrade) > 0;
}

template <class Test>
void UpgradeManager::forgetOrders(Test&& test)
{
    if (std::erase_if(_upgradesWaitingOnServerConfirmation, test) > 0)
        DispatchEvent(GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged);
}

void UpgradeManager::onMultiplayerUpgradesUpdated()
{
    // The server refuses what somebody else's purchase has just disabled. The player can spend the points at once.
    forgetOrders(
        [this](const Order& order)
        {
            return IsUnlocked(order.Upgrade.UpgradeType, order.Upgrade.Level) ||
                   ChallengeManager::Instance()->IsUpgradeDisabledForChallenge(order.Upgrade);
        });
}

// --- The server ---

void UpgradeManager::OnRemoteClientSelectedUpgradeEvent(const ClientSelectedUpgradeEvent& upgradeEvent)
{
    const Connection* sender = upgradeEvent.Source();
    if (!sender || !TheSession().IsServer())
        return;
    MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    const MultiplayerPlayerInfoState* buyer = players.GetPlayerInfoState(*sender);
    UpgradeDescription* wanted = GetUpgrade(upgradeEvent.UpgradeType.As<UpgradeType>(), upgradeEvent.Level);
    if (!buyer || buyer->IsDetached() || !wanted)
        return;
    const std::string playFabID = buyer->State()->PlayFabID;
    if (playFabID.empty() || !CanUpgrade(*wanted, playFabID))
        return;
    const int cost = wanted->GetSkillPointCost();
    creditUpgradeInMultiplayer(playFabID, *wanted);
    players.IncreaseSkillPoints(playFabID, -cost);
}

void UpgradeManager::creditUpgradeInMultiplayer(const std::string& playFabID, UpgradeDescription& upgradeDescription)
{
    const UpgradeDescription& upgrade = upgradeDescription;
    const int present = GetPlayerUpgradeLevel(upgrade.UpgradeType, playFabID);
    const int level = upgrade.IsRepeatable ? present + 1 : upgrade.Level;
    if (level > present)
        MultiplayerPlayerInfoManager::Instance()->SetUpgradeLevel(playFabID, upgrade.UpgradeType, level);
    upgradeDescription.OnUpgradeCreditedToServerInMultiplayer(playFabID);
}

void UpgradeManager::AddUpgradesToPlayerAsMultiplayerServer(const std::string& playFabID,
                                                            std::span<const UpgradeTypeAndLevel> upgradeTypesAndLevel)
{
    for (const UpgradeTypeAndLevel& one : upgradeTypesAndLevel)
        if (UpgradeDescription* upgrade = GetUpgrade(one.UpgradeType, one.Level))
            creditUpgradeInMultiplayer(playFabID, *upgrade);
}

void UpgradeManager::TransferUpgradesToPlayerAsMultiplayerServer(
    const std::string& playFabID, std::span<const UpgradeTypeAndLevel> upgradeTypesAndLevel)
{
    for (const UpgradeTypeAndLevel& one : upgradeTypesAndLevel)
        if (UpgradeDescription* upgrade = GetUpgrade(one.UpgradeType, one.Level);
            upgrade && upgrade->CanBeTransferredInMultiplayer)
            creditUpgradeInMultiplayer(playFabID, *upgrade);
}

} // namespace tarnwick
