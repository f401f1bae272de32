#include "combat/weapons/WeaponKind.h"
#include "engine/world/App.h"

namespace tarnwick
{

void WeaponKind::Describe(TypeOf<WeaponKind>& type)
{
    type.Field("Upgrade", &WeaponKind::Upgrade);
    type.Field("KeyNumber", &WeaponKind::KeyNumber).Range(0, 5);
    type.Field("Use", &WeaponKind::Use);
    type.Field("StrokeTime", &WeaponKind::StrokeTime).AtLeast(0);
    type.Field("StrokeTimeAmongPlayers", &WeaponKind::StrokeTimeAmongPlayers).AtLeast(0);
    type.Field("StrikesOnlyForward", &WeaponKind::StrikesOnlyForward);
    type.Field("ChargesInFlight", &WeaponKind::ChargesInFlight);
    type.Field("StrikesFromMounts", &WeaponKind::StrikesFromMounts);
    type.Field("MostTurnInStroke", &WeaponKind::MostTurnInStroke).AtLeast(0);
    type.Field("MustNotTurnBack", &WeaponKind::MustNotTurnBack);
    type.Field("IsHeavy", &WeaponKind::IsHeavy);
    type.Field("FireUpgrade", &WeaponKind::FireUpgrade);
    type.Field("EMPUpgrade", &WeaponKind::EMPUpgrade);
    type.Field("UnbalanceUpgrade", &WeaponKind::UnbalanceUpgrade);
    type.Field("DeflectsProjectiles", &WeaponKind::DeflectsProjectiles);
    type.Field("RingsWhenParrying", &WeaponKind::RingsWhenParrying);
    type.Field("NeedsRightArm", &WeaponKind::NeedsRightArm);
    type.Field("NeedsLeftArm", &WeaponKind::NeedsLeftArm);
    type.Field("IsOneHanded", &WeaponKind::IsOneHanded);
    type.Field("Moves", &WeaponKind::Moves);
    type.Field("AnimatorFlag", &WeaponKind::AnimatorFlag);
    type.Field("AITuning", &WeaponKind::AITuning);
}

const WeaponKinds& WeaponKinds::All() { return App::Current().Kept<WeaponKinds>(); }

void WeaponKinds::Read(App& app)
{
    app.Resources.AddRecords<WeaponKind>();
    constexpr int64_t highestNumberSent = 10; // limited by FirstPersonMoverState::EquippedWeaponType
    WeaponKinds& all = app.Kept<WeaponKinds>();
    for (const EnumEntry& entry : EnumEntries<WeaponType>())
    {
        if (entry.Value == 0)
            continue;
        const std::string path = "weapons/" + std::string(entry.Name);
        auto fail = [&](const char* why) { throw std::runtime_error(path + ".asset " + why); };
        const std::shared_ptr<WeaponKind> record = app.Resources.Load<WeaponKind>(path);
        if (!record)
            fail("is missing or invalid, but each kind of weapon needs one");
        if (record->Upgrade == UpgradeType::None)
            fail("does not name the upgrade that gives the weapon");
        if (record->Use == WeaponUse::Unknown)
            fail("does not say how the weapon is used");
        if (record->Use == WeaponUse::Melee && record->StrokeTime <= 0)
            fail("does not say how long a stroke takes");
        if (entry.Value > highestNumberSent)
            fail("belongs to a kind whose number is too large for the network messages");
        if (record->KeyNumber != 0 && std::ranges::count(all.Each(), record->KeyNumber, &WeaponKind::KeyNumber) > 0)
            fail("has the same key as another weapon");
        record->Type = static_cast<WeaponType>(entry.Value);
        all._records[static_cast<size_t>(entry.Value)] = *record;
        all._count = static_cast<size_t>(entry.Value);
    }
}

} // namespace tarnwick
