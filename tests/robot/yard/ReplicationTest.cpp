#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "engine/app/TestApp.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredBodyPart.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/yard/DamageYard.h"
#include "tests/support/game/yard/YardPeer.h"
#include "tests/support/game/yard/YardTypes.h"
#include <gtest/gtest.h>
#include <ranges>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// A game with one robot, which at first looks the same in all games.
struct End
{
    TestApp App;
    App::Entered Here{App};
    YardDummy* Dummy;

    End()
    {
        AddGameAndYard(App);
        App.World.LoadScene("DamageReflection");
        App.Frames(8);
        Dummy = App.World.First<YardDummy>();
    }
};

int activeBelow(const Object& object)
{
    int count = 0;
    for (const Volume* volume : object.AllBelow<Volume>())
        for (const Voxel& voxel : volume->GetCurrentFrame().Voxels)
            count += voxel.Active();
    return count;
}
} // namespace

class ReplicationTest : public testing::TestWithParam<int>
{
};

TEST_P(ReplicationTest, ARobotThatOnlyHearsOfItsDamageEndsEqual)
{
    auto network = LocalNetwork::Make();
    network->Delay = 0.05;
    auto server = std::make_unique<End>(), client = std::make_unique<End>();
    server->App.Chance.Seed(static_cast<uint64_t>(GetParam()));
    auto pass = [&](int ticks)
    {
        for (; ticks > 0; --ticks)
        {
            network->Pass(1.0 / 60);
            for (End* end : {server.get(), client.get()})
            {
                App::Entered there(end->App);
                end->App.Frames();
            }
        }
    };
    {
        App::Entered there(server->App);
        TheSession().StartServer(network->Server(), "here");
    }
    pass(2);
    {
        App::Entered there(client->App);
        TheSession().StartClient(network->Client());
    }
    pass(20);
    {
        App::Entered there(client->App);
        ASSERT_FALSE(TheSession().Offers().empty());
        TheSession().Join(TheSession().Offers()[0].Id);
    }
    pass(20);

    auto part = [](End& end, const char* name) -> MechBodyPart&
    {
        for (MechBodyPart* part : end.Dummy->Parts())
            if (part->GetBodyPartID().Name == name)
                return *part;
        throw std::runtime_error(name);
    };
    {
        App::Entered there(server->App);
        MechBodyPart &torso = part(*server, "Torso"), &arm = part(*server, "UpperArmL"),
                     &leg = part(*server, "UpperLegR");
        const Vector3 chest = torso.GetVolumeWorldCenterPosition();
        const Vector3 x(1.25f, 0, 0), z(0, 0, 1);
        EXPECT_TRUE(torso.TryCutVolume({chest - x - z, chest - z + x * 0.2f, chest - x + z, chest + z + x * 0.2f},
                                       {1, nullptr, DamageSourceType::Sword}, true, nullptr, true));
        const Vector3 shoulder = arm.GetVolumeWorldCenterPosition();
        EXPECT_TRUE(arm.TryStabVolume(shoulder + z, shoulder - z, {2, nullptr, DamageSourceType::Spear}, 2,
                                      FireType::None, false));
        leg.CrackVolumeAround(leg.GetVolumeWorldCenterPosition(), {0, -1, 0}, {3, nullptr, DamageSourceType::Hammer}, 5,
                              nullptr);
        part(*server, "Head")
            .TrySetOnFire(part(*server, "Head").GetVolumeWorldCenterPosition(),
                          FireManager::Instance()->GetFireSpreadDefinition(FireType::Weapon2), DamageSourceType::Sword);
    }
    // More attacks, at a time when some parts still burn and glow.
    for (int attack = 4; attack < 4 + 2 * (GetParam() % 8); ++attack)
    {
        pass(server->App.Chance.Int(0, 30));
        App::Entered there(server->App);
        std::vector<MechBodyPart*> parts = server->Dummy->Parts();
        MechBodyPart& hit = *Chance().Pick(parts);
        const Vector3 at = hit.GetVolumeWorldCenterPosition(), way = Chance().InUnitSphere(),
                      along = Chance().InUnitSphere();
        const FireType kind = Chance().Int(0, 3) == 0 ? FireType::Weapon1 : FireType::None;
        const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(kind);
        if (attack % 3 == 0)
            hit.TryCutVolume({at - way - along, at - way + along, at + way - along, at + way + along}, {attack}, true,
                             fire, true);
        else if (attack % 3 == 1)
            hit.TryStabVolume(at - way, at + way, {attack}, 1, kind, false);
        else
            hit.CrackVolumeAround(at + way, -way.Unit(), {attack}, 4, fire);
    }
    pass(60 * 12); // until the fire is out
    // Pieces on the floor burn randomly in each game. Parts attached to the robot must be the same everywhere.
    auto held = [](End& end)
    {
        std::map<std::string, const MechBodyPart*> parts;
        for (const MechBodyPart* part : end.Dummy->Self().AllBelow<MechBodyPart>())
            parts[part->GetBodyPartID().Name] = part;
        return parts;
    };
    const auto reals = held(*server), heards = held(*client);
    ASSERT_TRUE(std::ranges::equal(std::views::keys(reals), std::views::keys(heards)));
    int damaged = 0;
    for (const auto& [name, real] : reals)
    {
        const MechBodyPart& heard = *heards.at(name);
        int different = 0, gone = 0;
        const std::vector<Voxel>&here = real->GetCurrentFrame()->Voxels, &there = heard.GetCurrentFrame()->Voxels;
        for (size_t i = 0; i < here.size(); ++i)
            different += here[i].State != there[i].State, gone += here[i].State == VoxelState::Hidden;
        EXPECT_EQ(different, 0) << name << ": " << gone << " gone";
        damaged += gone > 0;
    }
    EXPECT_GE(damaged, 1);
    EXPECT_EQ(server->App.Errors, std::vector<std::string>());
    EXPECT_EQ(client->App.Errors, std::vector<std::string>());
    client.reset();
    server.reset();
}

TEST(DamageYard, EachWeaponWoundsAndTheReflectionFollows)
{
    for (size_t weapon = 0; weapon < 4; ++weapon)
    {
        End yard;
        yard.App.World.LoadScene("Damage");
        yard.App.Frames(2);
        DamageYard& keeper = *yard.App.World.First<DamageYard>();
        EXPECT_NEAR(keeper.ReflectionStand->Child(0).Position().X, keeper.ReflectionStand->Position().X, 1.25f);
        keeper.Patience = 100;
        yard.App.Press(Key::R);
        yard.App.RunFor(1);
        const Object& reflection = *keeper.ReflectionStand;
        const int whole = activeBelow(reflection);
        EXPECT_EQ(activeBelow(*keeper.Stands[0]), whole);

        keeper.Weapons[weapon]->Strike(keeper.Stands[0]->Position() + Vector3(0, 3.125f, -0.375f), {0, 0, 1}, 20);
        yard.App.RunFor(10);
        const int left = activeBelow(*keeper.Stands[0]);
        EXPECT_LT(left, whole - 20) << weapon;
        EXPECT_EQ(activeBelow(*keeper.Stands[1]), whole) << weapon; // the weapon does not reach beyond its length
        int fallen = 0;
        for (const SeveredBodyPart* piece : yard.App.World.All<SeveredBodyPart>())
        {
            fallen += activeBelow(piece->Self());
            EXPECT_NEAR(piece->Find<RigidBody>()->CentreOfMass().Y, 0.75f, 0.75f) << weapon;
        }
        EXPECT_EQ(activeBelow(reflection), left + fallen) << weapon;

        yard.App.Press(Key::R);
        yard.App.Frames(3);
        EXPECT_TRUE(yard.App.World.All<SeveredBodyPart>().empty());
        EXPECT_EQ(activeBelow(reflection), whole);
        EXPECT_EQ(yard.App.Errors, std::vector<std::string>());
    }
}

TEST(DamageYard, StrikesByItselfUntilRobotsFall)
{
    End yard;
    yard.App.World.LoadScene("Damage");
    EXPECT_TRUE(yard.App.RunUntil(
        [&] { return std::ranges::any_of(yard.App.World.All<YardDummy>(), &YardDummy::HasFallen); }, 60));
    yard.App.RunFor(60);
    EXPECT_EQ(yard.App.Errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Fights, ReplicationTest, testing::Range(1, 9));

} // namespace tarnwick
