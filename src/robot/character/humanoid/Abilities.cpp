#include "robot/character/humanoid/Abilities.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/session/Session.h"
#include "robot/character/humanoid/Faculties.h"
#include "ui/GameUIRoot.h"
#include "ui/upgrades/EnergyUI.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

bool Abilities::Has(UpgradeType upgradeType) const
{
    return std::ranges::any_of(_abilities, [&](const Ref<Ability>& ability)
                               { return ability && ability->GetUpgradeType() == upgradeType; });
}

bool Abilities::CurrentIs(UpgradeType upgradeType) const
{
    return _currentAbility && _currentAbility->GetUpgradeType() == upgradeType;
}

bool Abilities::IsUsing(UpgradeType upgradeType) const
{
    return CurrentIs(upgradeType) && _currentAbility->IsUsingAbility();
}

bool Abilities::IsUsingAny() const { return _currentAbility && _currentAbility->IsUsingAbility(); }

bool Abilities::IsUsingSpecialAttack() const
{
    return IsUsing(UpgradeType::FlameBreath) || IsUsing(UpgradeType::EnergyLaser);
}

void Abilities::Refresh()
{
    if (!upgrades())
        return;
    for (const AbilityUpgrade* definition : upgrades()->GetAllAbilityUpgrades())
    {
        if (Has(definition->UpgradeType) || !definition->AbilityTemplate)
            continue;
        Ability& ability = App::Current().World.Instantiate(*definition->AbilityTemplate, Placement(_robot.Self()));
        ability.Initialize(*definition, _robot);
        _abilities.emplace_back(ability);
    }
    if (_abilities.empty())
        return;
    // Peers can learn of several purchases at once, or in another sequence, so the order must not depend on it.
    std::ranges::sort(_abilities, {},
                      [](const Ref<Ability>& ability)
                      { return ability ? ability->GetUpgradeType() : UpgradeType::None; });
    constexpr double mostBetweenMessages = 1;
    if (FirstPersonMoverState* shared = ownState())
    {
        const auto selected = std::ranges::find(_abilities, _currentAbility);
        shared->CurrentAbilityIndex =
            selected == _abilities.end() ? 0 : static_cast<int>(selected - _abilities.begin());
    }
    else if (_currentAbility && Time().Now > _timeOfIndexChange + mostBetweenMessages)
        return; // if it has moved in the list, its new index is still to come
    selectReplicated();
}

void Abilities::Execute(const CommandStep& step)
{
    const bool isUsing = IsUsingAny();
    if (step.IsFirstExecution && !isUsing)
    {
        if (step.Input.NextAbilityDown && _abilities.size() > 1)
            selectNextAbility();
        if (step.Input.UseAbilityDown && _currentAbility)
            _currentAbility->TryActivateAbility(step.ServerFrame);
    }
    if (isUsing)
        _currentAbility->ExecuteCommand(step.Command);
}

void Abilities::selectNextAbility()
{
    const auto current = std::ranges::find(_abilities, _currentAbility);
    const auto next = static_cast<size_t>(current - _abilities.begin() + 1) % _abilities.size();
    if (FirstPersonMoverState* shared = ownState())
        shared->CurrentAbilityIndex = static_cast<int>(next);
    _currentAbility = _abilities[next];
    if (const GameUIRoot* root = GameUIRoot::Instance(); root && root->EnergyUI && _robot.IsMainPlayer())
        root->EnergyUI->SetErrorLabelVisible(
            LocalizationManager::Instance()->GetTranslatedString(_currentAbility->GetDefinition().UpgradeName));
}

void Abilities::StopUsing()
{
    if (_currentAbility)
        _currentAbility->SetIsUsingAbility(false, Time().ServerFrame);
}

// --- Replicated state ---

void Abilities::Listen(FirstPersonMoverState& state)
{
    listen(state.CurrentAbilityIndex, &Abilities::onCurrentAbilityIndexChanged);
    listen(state.IsUsingCurrentAbility, &Abilities::onUsingCurrentAbilityChanged);
    listen(state.BeingSummonedBy, &Abilities::RefreshBeingSummonedByLink);
}

void Abilities::ShowState()
{
    if (const FirstPersonMoverState* shared = state(); shared && shared->IsUsingCurrentAbility)
        onUsingCurrentAbilityChanged();
}

void Abilities::onCurrentAbilityIndexChanged()
{
    _timeOfIndexChange = Time().Now;
    selectReplicated();
}

void Abilities::selectReplicated()
{
    const FirstPersonMoverState* shared = state();
    if (!shared || _abilities.empty())
        return;
    const auto index = static_cast<size_t>(shared->CurrentAbilityIndex.Get());
    _currentAbility = index < _abilities.size() ? _abilities[index] : nullptr;
}

void Abilities::onUsingCurrentAbilityChanged()
{
    if (!_robot.IsDetached() && _currentAbility && !_robot.IsOwner() &&
        (!_robot.HasLocalControl() || _currentAbility->RequireServerToActivate))
        _robot.Start(followAbilityAtEndOfFrame());
}

Routine Abilities::followAbilityAtEndOfFrame()
{
    co_await EndOfFrame();
    const FirstPersonMoverState* shared = state();
    if (!shared)
        co_return;
    const int frame = Time().ServerFrame;
    for (const Ref<Ability>& ability : std::vector(_abilities))
        if (ability && ability != _currentAbility)
            ability->SetIsUsingAbility(false, frame);
    if (_currentAbility)
        _currentAbility->SetIsUsingAbility(shared->IsUsingCurrentAbility, frame);
}

void Abilities::RefreshBeingSummonedByLink()
{
    const FirstPersonMoverState* shared = state();
    if (!shared || !shared->BeingSummonedBy.Get())
        return;
    auto* summoner = dynamic_cast<FirstPersonMover*>(
        CharacterTracker::Instance()->GetCharacterWithNetworkID(shared->BeingSummonedBy));
    if (!summoner || !summoner->IsAttachedAndAlive())
        return;
    // The server does not send its team.
    if (TheSession().IsClient() && summoner->IsPlayerTeam && !std::exchange(_robot.IsPlayerTeam, true))
    {
        if (FirstPersonMover* mount = _its.Riding.GetMount())
            mount->IsPlayerTeam = true;
        PlayerAllyManager::Instance()->CreateLevelEditorAllyNameTag(_robot);
    }
    if (summoner->IsUsingAbility(UpgradeType::SummonAlly)) // otherwise the robot is complete
        summoner->SetCharacterBeingSummoned(_robot);
}

void Abilities::RecognizeAllies() const
{
    if (!TheSession().IsClient())
        return;
    for (Character* each : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (FirstPersonMover* ally = each ? each->As<FirstPersonMover>() : nullptr;
            ally && ally->GetState() && ally->GetState()->BeingSummonedBy.Get() == _robot.GetNetworkID())
            facultiesOf(*ally).Abilities.RefreshBeingSummonedByLink();
}

void Abilities::SetCharacterBeingSummoned(FirstPersonMover& summonedCharacter)
{
    for (const Ref<Ability>& ability : _abilities)
        if (ability)
            ability->SetCharacterBeingSummoned(summonedCharacter);
}

} // namespace tarnwick
