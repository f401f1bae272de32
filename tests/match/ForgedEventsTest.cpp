#include "ai/CharacterTracker.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/FireSpreadToken.h"
#include "net/schema/VoxelPositionsToken.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/body/MechBodyPart.h"
#include "tests/match/FightPeers.h"
#include "tests/net/schema/Rogue.h"
#include "tests/net/schema/Samples.h"
#include "ui/debug/DebugManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A match in which one player breaks all the rules.
class ForgedEventsTest : public testing::TestWithParam<GameMode>
{
protected:
    FightPeers peers{1};
    FightPeer &server = peers.Server, &honest = peers.Red;
    std::optional<Rogue> rogue;
    Random chance{1};
    NetworkId victim, enemy, own;

    void SetUp() override
    {
        peers.Network->Delay = 0, peers.Network->Loss = 0;
        rogue.emplace(peers.Network->Client());
        rogue->Say(Rogue::AsksToJoin());
        ASSERT_TRUE(peers.Until([&] { return server.Get<Session>().Connections().size() == 3; }));
        server.In(
            []
            {
                const std::vector<Connection*> players = TheSession().Connections();
                for (const auto& [i, name] : {std::pair(0, "ada"), {1, "bob"}, {2, "rogue"}})
                    MultiplayerPlayerInfoManager::Instance()->AddPlayer(*players[static_cast<size_t>(i)], {name, name});
            });
        const std::vector<UpgradeTypeAndLevel> sword{{UpgradeType::SwordUnlock}};
        victim = peers.Spawn(sword, {0, 0, 0}, 0, peers.Red);
        enemy = peers.Spawn(sword, {20, 0, 0}, 0, server);
        own = peers.Spawn(sword, {-20, 0, 0}, 0, peers.Blue);
        server.In(
            [&]
            {
                server.Robot(own)->Net().AssignControl(*TheSession().Connections()[2]);
                server.Robot(own)->GetState()->PlayFabID = "rogue";
                server.Robot(victim)->GetState()->PlayFabID = "ada";
            });
        peers.SetMode(GetParam());
        peers.Ticks(60);
    }
    void TearDown() override { EXPECT_EQ(peers.Errors(), std::vector<std::string>()); }

    /// Returns everything that a peer knows, one line for each thing, apart from what belongs to the rogue player.
    std::vector<std::string> worldOf(FightPeer& peer)
    {
        App::Entered here(peer);
        std::vector<std::string> lines;
        for (Entity* entity : TheSession().Entities())
        {
            const std::string state = entity->State()->Printed();
            if (entity->Id() != own && state.find("=rogue") == std::string::npos)
                lines.push_back(state);
        }
        for (NetworkId id : {victim, enemy})
        {
            const FirstPersonMover* robot = peer.Robot(id);
            lines.push_back(robot && robot->IsAlive() ? "lives" : "dead");
            if (robot)
                lines.push_back(bodyOf(*robot));
        }
        lines.push_back("robots " + std::to_string(CharacterTracker::Instance()->GetNumCharactersAlive()));
        lines.push_back("level " + LevelManager::Instance()->GetLastSpawnedLevelID());
        lines.push_back(SpeechAudioManager::Instance()->IsAnyoneSpeaking() ? "speech" : "silence");
        lines.push_back(DebugManager::Instance()->IsServerLoggingEnabled() ? "logs" : "does not log");
        return lines;
    }
    static std::string bodyOf(const FirstPersonMover& robot)
    {
        std::string text;
        for (const MechBodyPart* part : robot.GetAllBodyParts())
        {
            const auto& voxels = part->GetCurrentFrame()->Voxels;
            text += part->GetBodyPartID().Name + (part->IsProtectedByArmor() ? " armoured " : " ") +
                    std::to_string(std::ranges::count_if(voxels, [](const Voxel& voxel) { return voxel.Active(); })) +
                    " ";
        }
        return text;
    }

    template <class T>
    T any(std::initializer_list<T> choice)
    {
        return choice.begin()[chance.Int(0, static_cast<int>(choice.size()))];
    }
    /// Fills the event with plausible values that refer to other players' robots, or with nonsense.
    void forge(NetworkEvent& event, NetworkId target)
    {
        const FirstPersonMover& robot = *server.Robot(target);
        std::vector<MechBodyPart*> parts = robot.GetAllBodyParts();
        const MechBodyPart& part = *chance.Pick(parts);
        for (const PropertyInfo& info : event.Type().Properties)
            switch (info.Kind)
            {
            case PropertyKind::Bool:
                info.In<bool>(event) = chance.Int(0, 4) > 0;
                break;
            case PropertyKind::Int:
                info.In<int32_t>(event) = info.Name == "BodyPartType" ? static_cast<int32_t>(part.PartType)
                                          : info.How.IsRanged
                                              ? chance.Int(0, static_cast<int>(info.How.Highest))
                                              : any<int32_t>({0, 1, 2, 5, 20, -1, std::numeric_limits<int32_t>::max()});
                break;
            case PropertyKind::Float:
                info.In<float>(event) = any<float>({0, 1, -1, 1e30f});
                break;
            case PropertyKind::Text:
                info.In<std::string>(event) = info.Name == "BodyPartName" ? part.GetBodyPartID().Name
                                                                          : any<std::string>({"ada", "bob", "", "Pit"});
                break;
            case PropertyKind::Vector:
                info.In<Vector3>(event) = info.How.IsRanged ? chance.InUnitSphere()
                                                            : any<Vector3>({{}, {0, 1, 0}, {1e30f, 0, 0}, {0, 2, 20}});
                break;
            case PropertyKind::Id:
                info.In<NetworkId>(event) = info.Name == "DamageOriginID" || info.Name == "MeleeAttackerNetworkID"
                                                ? any<NetworkId>({own, victim, enemy, {}})
                                                : target;
                break;
            case PropertyKind::Token:
                info.In<std::shared_ptr<const Token>>(event) = tokenFor(info.TokenName, target, part);
                break;
            default:
                break;
            }
    }
    std::shared_ptr<const Token> tokenFor(std::string_view kind, NetworkId target, const MechBodyPart& part)
    {
        std::vector<int32_t> all;
        const auto& voxels = part.GetCurrentFrame()->Voxels;
        for (size_t i = 0; i < voxels.size(); ++i)
            if (voxels[i].Active())
                all.push_back(static_cast<int32_t>(i));
        if (kind == "VoxelPositionsToken")
            return std::make_shared<VoxelPositionsToken>(all);
        if (kind != "FireSpreadToken")
            return MakeToken(kind, chance);
        auto fire = std::make_shared<FireSpreadToken>();
        fire->FireSpreadDictionary[target][part.GetBodyPartID()].resize(3);
        return fire;
    }
    void send(SchemaType& type, NetworkId target, GlobalTargets targets)
    {
        App::Entered here(server); // its token ids are the ones that count
        const Hold<NetworkEvent> event(static_cast<NetworkEvent&>(type.Take()));
        forge(*event, target);
        BitWriter message;
        Rogue::Put(message, {{8, 8}, {static_cast<uint32_t>(type.Id), 8}});
        if (type.Kind == SchemaKind::EntityEvent)
        {
            message.Id(target);
            message.Bits(0, 1);
        }
        else
            message.Bits(static_cast<uint32_t>(targets), 2);
        type.WriteAll(message, *event, TheSession().Tokens);
        rogue->Say(message.Take());
    }
};

TEST_P(ForgedEventsTest, ChangeNothingThatIsNotTheSenders)
{
    // in that mode, the rogue's own client computes this
    const bool mayHurtEnemies = GetParam() == GameMode::EndlessCoop;
    const auto before = worldOf(server), seenBefore = worldOf(honest);
    for (const auto& type : server.Get<Session>().Schema.All())
    {
        if (!type || (type->Kind != SchemaKind::GlobalEvent && type->Kind != SchemaKind::EntityEvent))
            continue;
        for (int round = 0; round < 8; ++round)
            for (GlobalTargets targets : {GlobalTargets::Everyone, GlobalTargets::AllClients, GlobalTargets::OnlyServer,
                                          GlobalTargets::OneConnection})
                send(*type, round % 2 == 0 || mayHurtEnemies ? victim : enemy, targets);
        peers.Ticks(8);
        ASSERT_EQ(worldOf(server), before) << type->Name;
        ASSERT_EQ(worldOf(honest), seenBefore) << type->Name << ", as another player sees it";
    }
    peers.Ticks(60 * 6);
    EXPECT_EQ(worldOf(server), before);
    EXPECT_EQ(worldOf(honest), seenBefore);

    // The same events are accepted if they concern the rogue's own robot.
    const std::string body = bodyOf(*server.Robot(own));
    for (int round = 0; round < 40; ++round) // by chance, many of them are nonsense
        send(*server.Get<Session>().Schema.Find(BodyPartDamageClientEvent::TypeId), own, GlobalTargets::OnlyServer);
    // On a busy machine, the forged events have used up the rogue's share, so the server reads these later.
    EXPECT_TRUE(peers.Until([&] { return bodyOf(*server.Robot(own)) != body; }, 60 * 60));
}

INSTANTIATE_TEST_SUITE_P(Modes, ForgedEventsTest,
                         testing::Values(GameMode::MultiplayerDuel, GameMode::BattleRoyale, GameMode::EndlessCoop),
                         [](const auto& run) { return EnumName(run.param); });
} // namespace

} // namespace tarnwick
