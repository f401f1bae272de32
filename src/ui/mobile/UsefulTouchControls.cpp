/*
 * Decides in each frame which touch buttons are visible and which icons they carry. OnFrame first
 * works out whether the player is watching, in a ship or on foot, and whether a mount does the
 * kicking. From that it sets the buttons, then the icons, and last the canvas of the whole layer.
 * The icons found in OnStarted serve as the defaults. The second component works on its own and
 * shifts a panel while the buttons are shown.
 */
#include "ui/mobile/UsefulTouchControls.h"
#include "ai/CharacterTracker.h"
#include "combat/weapons/WeaponKind.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "match/MultiplayerSpectateManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerInputController.h"
#include "robot/model/CharacterModel.h"
#include "story/space/BattleCruiserController.h"
#include "ui/GameUIRoot.h"
#include "ui/match/BattleRoyaleUI.h"
#include "ui/match/Multiplayer1v1UI.h"
#include "ui/mobile/MobileCtrLib.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

namespace
{
// Tells whether there is a weapon to switch to. A robot that holds a bow and otherwise has only
// Companion kinds gets false.
bool carriesAnotherWeapon(const FirstPersonMover& robot)
{
    return std::ranges::any_of(WeaponKinds::All().Each(),
                               [&](const WeaponKind& kind)
                               {
                                   return kind.Use != WeaponUse::Companion && robot.HasWeapon(kind.Type) &&
                                          kind.Type != robot.GetEquippedWeaponType();
                               });
}

// OnFrame calls this for its buttons in each frame, so SetActive runs only when the state changes.
void show(Object& button, bool isShown)
{
    if (button.IsActiveSelf() != isShown)
        button.SetActive(isShown);
}
} // namespace

void UsefulTouchControls::Describe(TypeOf<UsefulTouchControls>& type)
{
    using T = UsefulTouchControls;
    type.Field("SecondAttack", &T::SecondAttack);
    type.Field("Jump", &T::Jump);
    type.Field("QuickMove", &T::QuickMove);
    type.Field("Ability", &T::Ability);
    type.Field("NextAbility", &T::NextAbility);
    type.Field("NextWeapon", &T::NextWeapon);
    type.Field("Emote", &T::Emote);
    type.Field("PlayerList", &T::PlayerList);
    type.Field("Use", &T::Use);
    type.Field("Chances", &T::Chances);
    type.Field("AttackIcon", &T::AttackIcon);
    type.Field("SecondAttackIcon", &T::SecondAttackIcon);
    type.Field("QuickMoveIcon", &T::QuickMoveIcon);
    type.Field("AbilityIcon", &T::AbilityIcon);
    type.Field("LaserSprite", &T::LaserSprite);
    type.Field("MissileSprite", &T::MissileSprite);
    type.Field("SlowTimeSprite", &T::SlowTimeSprite);
    type.Field("ShieldBashSprite", &T::ShieldBashSprite);
    type.Field("DashSprite", &T::DashSprite);
    type.Field("NextSprite", &T::NextSprite);
    type.Field("PreviousSprite", &T::PreviousSprite);
}

void UsefulTouchControls::OnStarted()
{
    // Has to happen before OnFrame replaces the icons, or a ship's laser could be kept as the
    // default for robots.
    _attackSprite = AttackIcon->Sprite;
    _secondAttackSprite = SecondAttackIcon->Sprite;
    _quickMoveSprite = QuickMoveIcon->Sprite;
    _abilitySprite = AbilityIcon->Sprite;
}

void UsefulTouchControls::OnFrame()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    if (!everybody)
        return;
    const MultiplayerSpectateManager* spectators = MultiplayerSpectateManager::Instance();
    const bool isWatching = spectators && spectators->IsInMultiplayerSpectatorMode();
    Character* player = everybody->GetPlayer();
    // Exactly one of watching, in a ship and on foot is true. On foot also covers the time when
    // there is no player.
    const bool isInShip = !isWatching && player && player->As<BattleCruiserController>();
    const bool isOnFoot = !isWatching && !isInShip;
    const FirstPersonMover* robot = player ? player->As<FirstPersonMover>() : nullptr;
    const bool isRiding = robot && robot->IsRidingOtherCharacter();
    // A rider's keys for kicks and abilities work for the mount.
    const FirstPersonMover* user = isRiding ? robot->Self().Parent()->FindAbove<FirstPersonMover>() : robot;
    // One of the listed upgrades is enough. A missing robot counts as having them, so on foot
    // without a robot the buttons for the second attack and the quick move are visible.
    const auto has = [](const FirstPersonMover* one, auto... upgrades)
    { return !one || (one->HasUpgrade(upgrades) || ...); };

    // Mount and rider can each justify the button: a rider with AimTime has it even if the mount
    // cannot kick.
    show(*SecondAttack,
         isWatching || (isOnFoot && (has(user, UpgradeType::KickUnlock) || has(robot, UpgradeType::AimTime))));
    show(*Jump, isOnFoot);
    show(*QuickMove, isInShip || (isOnFoot && !isRiding && has(robot, UpgradeType::Jetpack, UpgradeType::Dash)));
    show(*Ability, isInShip || (isOnFoot && (!user || user->GetAbility<tarnwick::Ability>())));
    // Unlike the buttons around it, this one is hidden when there is no robot.
    show(*NextAbility, isOnFoot && !isRiding && robot && robot->HasSeveralAbilities());
    show(*NextWeapon, isOnFoot && (!robot || carriesAnotherWeapon(*robot)));
    show(*Emote, isOnFoot);
    // It also gets a rider off the mount, which no hint asks for.
    show(*Use, isRiding || MobileCtrLib::Instance()->IsAnythingToUse());
    show(*Chances, !isWatching);
    const GameUIRoot* panels = GameUIRoot::Instance();
    const auto isOpen = [](const auto& panel) { return panel && panel->Self().IsActive(); };
    show(*PlayerList, panels && (isOpen(panels->BattleRoyaleUI) || isOpen(panels->Multiplayer1v1UI)));

    AttackIcon->Sprite = isWatching ? NextSprite : isInShip ? LaserSprite : _attackSprite;
    // Both pointers are checked because the mount is looked up among the parents, and `user` is
    // null if no robot is found there.
    SecondAttackIcon->Sprite = isWatching      ? PreviousSprite
                               : robot && user ? secondAttackSpriteOf(*robot, *user)
                                               : _secondAttackSprite;
    // The jetpack wins: a robot with both upgrades keeps the usual icon.
    const bool dashes = robot && robot->HasUpgrade(UpgradeType::Dash) && !robot->HasUpgrade(UpgradeType::Jetpack);
    QuickMoveIcon->Sprite = dashes ? DashSprite : _quickMoveSprite;
    AbilityIcon->Sprite = isInShip ? MissileSprite : _abilitySprite;
    showLayer(isWatching);
}

std::shared_ptr<Sprite> UsefulTouchControls::secondAttackSpriteOf(const FirstPersonMover& robot,
                                                                  const FirstPersonMover& kicker) const
{
    // A robot with both AimTime and a kick shows the kick until it aims its bow, then slow time.
    // With AimTime alone, the icon is slow time throughout.
    if (robot.HasUpgrade(UpgradeType::AimTime) && (robot.IsAimingBow() || !kicker.HasUpgrade(UpgradeType::KickUnlock)))
        return SlowTimeSprite;
    const CharacterModel* model = kicker.GetCharacterModel();
    return kicker.HasUpgrade(UpgradeType::ShieldBash) && model &&
                   model->IsWeaponModelVisibleAndNotDropped(WeaponType::Shield)
               ? ShieldBashSprite
               : _secondAttackSprite;
}

/// The code that controls a robot shows the layer for as long as it does. Spectators control no robot.
void UsefulTouchControls::showLayer(bool isWatching)
{
    // Holds the state of the last frame, so the end of watching is noticed in just one frame. The
    // layer then stays on only if some PlayerInputController is active, and later frames leave it
    // alone.
    const bool wasWatching = std::exchange(_wasWatching, isWatching);
    Canvas& layer = *MobileCtrLib::Instance()->CtrUI;
    if (isWatching && !layer.IsEnabled())
        layer.SetEnabled(true);
    else if (wasWatching && !isWatching)
        layer.SetEnabled(std::ranges::any_of(App::Current().World.All<PlayerInputController>(),
                                             [](const auto* one) { return one->IsActiveAndEnabled(); }));
}

// --- Other panels ---

void MakesRoomForThumbs::Describe(TypeOf<MakesRoomForThumbs>& type)
{
    type.Field("Offset", &MakesRoomForThumbs::Offset);
}

void MakesRoomForThumbs::OnCreated() { _usualPlace = Find<Rectangle>()->AnchoredPosition(); }

void MakesRoomForThumbs::OnFrame()
{
    const MobileCtrLib* thumbs = MobileCtrLib::Instance();
    // Starts from the saved place each time, so the offset does not add up: with x = 100 and an
    // offset of 50, the panel stays at 150 in every frame.
    Find<Rectangle>()->SetAnchoredPosition(thumbs && thumbs->AreButtonsShown() ? _usualPlace + Offset : _usualPlace);
}

} // namespace tarnwick
