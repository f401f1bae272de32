#include "engine/base/Files.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/FireSpreadToken.h"
#include "net/schema/PlayerStates.h"
#include "net/schema/UpgradeTypeAndLevel.h"
#include "tests/net/schema/Peers.h"
#include "tests/net/schema/Samples.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// Peers of one version play together even if their builds differ, so nothing in the table may change by accident.
/// After an intended change, put the printed lines into the file.
TEST(Schema, StaysAsItIs)
{
    Peer peer;
    std::vector<std::string> now = Split(peer.Net.Schema.Print(), '\n'),
                             written = Split(Files::ReadText("tests/net/schema/Schema.txt"), '\n');
    while (!now.empty() && !written.empty() && now.back() == written.back())
        now.pop_back(), written.pop_back();
    const auto [fresh, old] = std::ranges::mismatch(now, written);
    EXPECT_TRUE(now == written) << "After line " << old - written.begin() << ", Schema.txt has:\n"
                                << Join({old, written.end()}, "\n") << "\nIt should have:\n"
                                << Join({fresh, now.end()}, "\n");
    EXPECT_EQ(int(EntityTemplateTable::Mech_Player), 59);
    EXPECT_EQ(int(EntityTemplateTable::ShockwaveGrenade), 89);
    EXPECT_GE(EnumEntries<EntityTemplateTable::Ids>().size(), 89u);
}

/// Games only play with servers of their own version. Without a new one, players with an older game would be let in,
/// and what they send would be dropped.
TEST(Schema, HasANewVersionAfterEachChange)
{
    const std::string version = Trim(Files::ReadText("data/version.txt"));
    const std::string schema = Secret::Hash(Files::ReadText("tests/net/schema/Schema.txt")).substr(0, 8);
    EXPECT_EQ(version + " has the schema " + schema, "0.3.1.0 has the schema b7d57a91")
        << "If only the schema has changed, raise data/version.txt too. Then write the new line here.";
}

TEST(Schema, BitsOnTheWire)
{
    Peer peer;
    App::Entered here(peer.Own);
    TokenClasses tokens;
    RegisterTokens(tokens);
    SchemaType& type = peer.Net.Schema.Of<BodyPartDamageEvent>();
    auto event = std::unique_ptr<SchemaObject>(type.Make());
    auto& damage = static_cast<BodyPartDamageEvent&>(*event);
    auto bits = [&](const char* property)
    {
        BitWriter writer;
        type.Write(writer, damage, type.IndexOf(property), tokens);
        std::string text;
        size_t count = writer.BitCount();
        std::vector<uint8_t> bytes = writer.Take();
        for (size_t i = 0; i < count; ++i)
            text += bytes[i / 8] >> (i % 8) & 1 ? '1' : '0';
        return text;
    };
    auto number = [](uint64_t value, int count)
    {
        std::string text;
        for (int i = 0; i < count; ++i)
            text += value >> i & 1 ? '1' : '0';
        return text;
    };
    damage.FireType = 3;
    damage.KnockBack = true;
    damage.BodyPartName = "Hä";
    damage.OwnerID = {1, 300};
    damage.ImpactDirection = {0.123f, -0.005f, 20};
    EXPECT_EQ(bits("FireType"), number(3, 32)); // a range does not save any bits
    EXPECT_EQ(bits("KnockBack"), "1");
    EXPECT_EQ(bits("BodyPartName"), number(2, 16) + number('H', 8) + number('?', 8));
    EXPECT_EQ(bits("OwnerID"), number(0xAC, 8) + number(2, 8) + number(1, 8));
    EXPECT_EQ(bits("ImpactDirection"), number(2012, 12) + number(1999, 12) + number(4000, 12));
    EXPECT_EQ(bits("VoxelPositionsToken"), "0");
    damage.VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(std::vector<int32_t>{5, -1});
    EXPECT_EQ(bits("VoxelPositionsToken"), "1" + number(3, 8) + number(2, 32) + number(5, 32) + number(~0u, 32));
}

/// Writes every token at an unaligned position in the stream. Truncated tokens, and those with a wrong length, must be
/// rejected.
TEST(Schema, Tokens)
{
    Peer peer;
    App::Entered here(peer.Own);
    TokenClasses tokens;
    RegisterTokens(tokens);
    Random chance(5);
    for (const auto& type : peer.Net.Schema.All())
        for (size_t i = 0; type && i < type->Properties.size(); ++i)
        {
            if (type->Properties[i].Kind != PropertyKind::Token)
                continue;
            auto object = type->Make(), copy = type->Make();
            int property = static_cast<int>(i);
            type->Reset(*object, property);
            type->Properties[i].In<std::shared_ptr<const Token>>(*object) =
                MakeToken(type->Properties[i].TokenName, chance);
            auto write = [&](const SchemaObject& from)
            {
                BitWriter writer;
                writer.Bits(0, 3);
                type->Write(writer, from, property, tokens);
                return writer.Take();
            };
            std::vector<uint8_t> bytes = write(*object);
            BitReader reader(bytes);
            reader.Bits(3);
            type->Read(reader, *copy, property, tokens);
            EXPECT_EQ(write(*copy), bytes) << type->Properties[i].TokenName;

            bool catches = type->Properties[i].TokenName == "FireSpreadToken"; // invalid data means that nothing burns
            BitReader half(std::span<const uint8_t>(bytes).first(bytes.size() / 2));
            half.Bits(3);
            if (catches)
                type->Read(half, *copy, property, tokens);
            else
                EXPECT_THROW(type->Read(half, *copy, property, tokens), WireError);
            bytes[4] = 0xFF, bytes[5] = 0x07; // claims to have two billion elements
            BitReader lying(bytes);
            lying.Bits(3);
            if (catches)
                type->Read(lying, *copy, property, tokens);
            else
                EXPECT_THROW(type->Read(lying, *copy, property, tokens), WireError);
        }

    UpgradeTypeAndLevel upgrades[] = {{UpgradeType::Jetpack, 1}, {UpgradeType::Armor, 1}, {UpgradeType::Jetpack, 3}};
    EXPECT_EQ(UpgradeCollectionToken::CreateFrom(upgrades)->UpgradeCollection[UpgradeType::Jetpack], 3);
}

/// The peers' clocks differ, so the remaining time is sent.
TEST(Schema, FireKeepsTheTimeItHasLeft)
{
    Peer here, there;
    there.Own.Frames(600);
    there.Own.Kept<FireSpreadToken::ParticleTimes>().Next = [] { return 0.25f; };
    FireSpreadToken sent, seen;
    VoxelBeingDestroyed voxel;
    voxel.VoxelPoint = {1, 2, 3};
    voxel.TimeToDestroy = -1.5f;
    sent.FireSpreadDictionary[{0, 4}][{"Torso", MechBodyPartType::Torso}] = {voxel};
    sent.FireSpreadDictionary[{0, 5}];
    BitWriter writer;
    here.In([&] { sent.Write(writer); });
    std::vector<uint8_t> bytes = writer.Take();
    BitReader reader(bytes);
    there.In([&] { seen.Read(reader); });
    ASSERT_EQ(seen.FireSpreadDictionary.size(), 2u);
    const VoxelBeingDestroyed& got = seen.FireSpreadDictionary[{0, 4}][{"Torso", MechBodyPartType::Torso}].at(0);
    EXPECT_EQ(got.VoxelPoint, voxel.VoxelPoint);
    EXPECT_NEAR(got.TimeToDestroy, 8.5f, 0.001f);
    EXPECT_EQ(got.TimeToEmitParticle, 0.25f);
}

} // namespace tarnwick
