/*
 * Fuzzes the multiplayer session from both ends: one test plays a joined player against a running
 * match, the other plays a server against a client. Both drive a scripted peer that reads the
 * schema, entities and clock of the app it attacks, so most of its messages name real types and
 * objects while their values are absurd. The peer has to hear from the other side before it can
 * address anything, and it damages bytes only once the handshake is over. After each tick the
 * tests require the victim's error list to be empty. A seeded loop repeats the rounds, and the
 * seed appears in the failure text so that a round can be replayed.
 */
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/FPMoveCommand.h"
#include "net/schema/SchemaTypes.h"
#include "tests/net/schema/Samples.h"
#include "tests/support/game/Brawl.h"
#include "tests/support/game/Gameplay.h"
#include <climits>
#include <ctime>
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A peer without a game. It sends everything that can be sent, well-formed but with nonsensical values, and
/// occasionally something corrupt.
class Babbler
{
public:
    Babbler(std::unique_ptr<Transport> wire, App& victim, uint64_t seed)
        : _wire(std::move(wire)), _victim(victim), _chance(seed)
    {
        RegisterTokens(_tokens);
        _wire->Open();
    }
    void Listen()
    {
        // Drains the waiting notices and keeps the peer of the last one. Everything sent
        // afterwards goes to that peer, so this has to run after the network has delivered the
        // connection and before the first message.
        for (Transport::Notice notice; _wire->Next(notice);)
            _other = notice.Peer;
    }
    void Say(BitWriter& message)
    {
        std::vector<uint8_t> bytes = message.Take();
        // Overwrites one byte in about one message of eight. While _babbles is off the test
        // short-circuits before oneIn, so handshake messages stay intact and draw no random
        // number.
        if (!bytes.empty() && _babbles && oneIn(8))
            _chance.Pick(bytes) = static_cast<uint8_t>(_chance.Bits());
        _link.Queue(bytes);
        // One message may take several pieces, as with the text of 3000 characters that put can
        // choose, so this sends until the link's queue is empty.
        while (_link.BytesQueued() > 0)
            _wire->Send(_other, _link.NextPiece(), true);
    }
    void Event()
    {
        std::vector<SchemaType*> types;
        // Only types with a Dispatch handler qualify, since the message is meant to reach code
        // that acts on it.
        for (const auto& type : schema().All())
            if (type && type->Dispatch)
                types.push_back(&*type);
        SchemaType& type = *_chance.Pick(types);
        BitWriter message;
        message.Bits(8, 8);
        message.Bits(static_cast<uint32_t>(type.Id), 8);
        // The two kinds of event have different headers: an entity event names its entity and adds
        // one bit, any other carries a two-bit number from 0 to 2.
        if (type.Kind == SchemaKind::EntityEvent)
            message.Id(anyEntity()), message.Bits(0, 1);
        else
            message.Bits(static_cast<uint32_t>(_chance.Int(0, 3)), 2);
        values(message, type);
        Say(message);
        Last = type.Name;
    }
    /// Sends commands as the player of that robot.
    void Command(NetworkId robot)
    {
        BitWriter packet;
        // Built directly on the link instead of going through Say, so a command has odd values but
        // never an overwritten byte. It also leaves Last alone.
        _link.Open(packet);
        packet.Int(0);
        packet.Bool(true);
        packet.Variable(robot.Entity);
        packet.Bits(1, 3);
        packet.Bits(FPMoveCommand::TypeId, 8);
        // Lands up to three frames before or after the victim's present frame, so that late,
        // current and early commands all occur.
        packet.Int(_victim.Time.ServerFrame + _chance.Int(-3, 4));
        values(packet, schema().At(FPMoveCommandInput::TypeId));
        packet.Bits(0, 3);
        _wire->Send(_other, packet.Take(), false);
    }

    // Pretends to be a server.
    void Hello()
    {
        BitWriter hello;
        hello.Bits(0, 8), hello.Unsigned64(9), hello.Text("");
        Say(hello);
    }
    void LetIn()
    {
        BitWriter accepted;
        accepted.Bits(2, 8), accepted.Int(200);
        Say(accepted);
        // Set after Say, so the acceptance itself cannot be corrupted.
        _babbles = true;
    }
    void Create()
    {
        // The upper bound is exclusive, giving 1 to 89. Ids whose template has no entity, or whose
        // state type is not in the schema, are dropped below before an entity number is used up.
        const int id = _chance.Int(1, 90);
        const auto name = EnumName(static_cast<EntityTemplateTable::Ids>(id));
        const Object* root = _victim.Resources.Template("entities/" + name);
        const Entity* entity = root ? root->Find<Entity>() : Found<Entity>();
        SchemaType* type = entity ? schema().Find(entity->StateType) : nullptr;
        if (!type)
            return;
        BitWriter message;
        message.Bits(4, 8);
        message.Variable(++_lastEntity);
        message.Variable(static_cast<uint32_t>(id));
        message.Bits(static_cast<uint32_t>(type->Id), 8);
        message.Vector(place());
        message.Rotation(Quaternion());
        message.Bool(oneIn(3));
        const std::unique_ptr<SchemaObject> state = type->Make();
        // Each property is preceded by a bit telling whether a value follows, so a new entity
        // arrives with a random half of its state.
        for (size_t i = 0; i < type->Properties.size(); ++i)
        {
            const bool isSet = oneIn(2);
            message.Bool(isSet);
            if (isSet)
                put(message, *state, static_cast<int>(i));
        }
        Say(message);
        Last = "a new " + name;
    }
    void Update()
    {
        const std::vector<Entity*> all = _victim.Get<Session>().Entities();
        if (all.empty())
            return;
        const Entity& entity = *_chance.Pick(all);
        const SchemaType& type = entity.State()->Type();
        BitWriter packet;
        _link.Open(packet);
        // Adds 0 to 2, so frame numbers repeat or skip but never run backwards.
        packet.Int(_frame += _chance.Int(0, 3));
        packet.Bits(0, 2);
        packet.Bool(true);
        packet.Variable(entity.Id().Entity);
        // A scratch object of the same type takes the random value. Writing into the entity's own
        // state would change the victim without any message.
        const std::unique_ptr<SchemaObject> state = schema().At(type.Id).Make();
        packet.Bits(1, 5);
        const int property = _chance.Int(0, static_cast<int>(type.Properties.size()));
        packet.Bits(static_cast<uint32_t>(property), type.IndexBits());
        put(packet, *state, property);
        packet.Bool(false);
        _wire->Send(_other, packet.Take(), false);
        Last = Format("{0} of {1}", std::string(type.Properties[static_cast<size_t>(property)].Name), entity.Name());
    }
    void End()
    {
        BitWriter message;
        // Picks one of the message kinds 5, 6 and 7, which share this layout.
        message.Bits(static_cast<uint32_t>(_chance.Int(5, 8)), 8);
        message.Variable(anyEntity().Entity);
        message.Bool(oneIn(2));
        Say(message);
        Last = "an end";
    }
    // Returns the former setting, so a caller can restore it.
    bool Babbles(bool value) { return std::exchange(_babbles, value); }

    std::string Last;

private:
    // Int excludes its upper bound, so oneIn(8) is true for one of the eight values 0 to 7. The
    // indexing in any relies on the same rule.
    bool oneIn(int count) { return _chance.Int(0, count) == 0; }
    template <class T>
    T any(std::initializer_list<T> choice)
    {
        return *(choice.begin() + _chance.Int(0, static_cast<int>(choice.size())));
    }
    // The victim's own schema, so type ids and bit widths match what it will decode.
    Schema& schema() { return _victim.Get<Session>().Schema; }
    NetworkId anyEntity()
    {
        const std::vector<Entity*> all = _victim.Get<Session>().Entities();
        // Mostly a live entity, but one time in six, or whenever there are none, one of three
        // fixed ids, among them the default one.
        return all.empty() || oneIn(6) ? any<NetworkId>({{}, {0, 9999}, {3, 1}}) : _chance.Pick(all)->Id();
    }
    // The extreme place is finite, yet squaring -3e38 already overflows a float to infinity, as a
    // length or distance would.
    Vector3 place() { return oneIn(6) ? Vector3(1e30f, -3e38f, 0) : _chance.Vector({-30, -2, -30}, {30, 20, 30}); }
    void put(BitWriter& to, SchemaObject& object, int property)
    {
        // Stores a random value of the property's kind in the object, then lets the schema type
        // encode it. The bits thus follow the real format however odd the value is.
        const PropertyInfo& info = object.Type().Properties[static_cast<size_t>(property)];
        switch (info.Kind)
        {
        case PropertyKind::Bool:
            info.In<bool>(object) = oneIn(2);
            break;
        case PropertyKind::Int:
            info.In<int32_t>(object) = oneIn(3) ? any({-1, INT_MAX, INT_MIN, 1000000}) : _chance.Int(0, 24);
            break;
        case PropertyKind::Float:
            info.In<float>(object) = any<float>({0, 1, -1, 0.3f, 40, 1e-30f, 3e38f, -3e38f, _victim.Time.ServerTime()});
            break;
        case PropertyKind::Text:
            info.In<std::string>(object) =
                any<std::string>({"", "Player0", "Player1", "Pit", "Head", "Torso", "ArmUpperR", "nobody", "{0} {9}",
                                  "\x01\xFF", "../x", std::string(3000, 'x')});
            break;
        case PropertyKind::Vector:
            info.In<Vector3>(object) = oneIn(2) ? place() : _chance.InUnitSphere();
            break;
        case PropertyKind::Rotation:
            info.In<Quaternion>(object) = Quaternion::FromEuler(_chance.Vector({}, {360, 360, 360}));
            break;
        case PropertyKind::Id:
            info.In<NetworkId>(object) = anyEntity();
            break;
        case PropertyKind::Token:
            info.In<std::shared_ptr<const Token>>(object) = oneIn(5) ? nullptr : MakeToken(info.TokenName, _chance);
            break;
        case PropertyKind::Place:
            info.In<PlaceProperty::Pose>(object) = {place(), Quaternion()};
            break;
        }
        object.Type().Write(to, object, property, _tokens);
    }
    void values(BitWriter& to, SchemaType& type)
    {
        const std::unique_ptr<SchemaObject> object = type.Make();
        for (size_t i = 0; i < type.Properties.size(); ++i)
            put(to, *object, static_cast<int>(i));
    }

    std::unique_ptr<Transport> _wire;
    App& _victim;
    // Every choice draws from this one generator, so adding or removing a draw changes all that
    // follows for a given seed.
    Random _chance;
    TokenClasses _tokens;
    Link _link;
    // _frame starts at the number that LetIn announces, and updates count on from there.
    int _other = 0, _frame = 200;
    uint32_t _lastEntity = 0;
    bool _babbles = false;
};

/// With TARNWICK_FUZZ_SECONDS, sends new data for that long. Otherwise always sends the same small amount, or that of
/// TARNWICK_FUZZ_SEED.
template <class F>
void babble(F&& round)
{
    const char *seconds = std::getenv("TARNWICK_FUZZ_SECONDS"), *seed = std::getenv("TARNWICK_FUZZ_SEED");
    const std::time_t began = std::time(nullptr);
    // An explicit seed wins, then the clock if a duration is set, then 1. With both variables set,
    // the rounds count up from the given seed.
    uint64_t next = seed ? std::stoull(seed) : seconds ? static_cast<uint64_t>(began) : 1;
    // At least one round runs even without a duration. The clock is read only between rounds, and
    // a failure ends the loop, so the seed last reported is the failing one.
    do
        round(next++);
    while (seconds && std::time(nullptr) < began + std::atoi(seconds) && !testing::Test::HasFailure());
}
} // namespace

TEST(MatchFuzz, NothingThatAPlayerSaysCausesAnErrorInAMatch)
{
    babble(
        [](uint64_t seed)
        {
            Brawl match(2, seed);
            GameApp& server = match.Server();
            Babbler rogue(match.Network->Client(), server, seed);
            match.Tick();
            rogue.Listen();
            BitWriter join;
            join.Bits(1, 8), join.Bits(0, 17);
            rogue.Say(join);
            match.Tick(), match.Tick();
            NetworkId robot;
            {
                // TheSession and Instance take no app, so the server is entered for this block
                // only and left again before the match ticks on.
                App::Entered here(server);
                Connection& connection = *TheSession().Connections().at(2);
                MultiplayerPlayerInfoManager::Instance()->AddPlayer(connection, {"rogue", "Rogue"});
                Entity& body = TheSession().Instantiate(EntityTemplateTable::Mech_Player, Placement({0, 1, 0}));
                body.Find<FirstPersonMover>()->GetState()->PlayFabID = "rogue";
                body.Find<FirstPersonMover>()->GetState()->HasConstructionFinished = true;
                body.AssignControl(connection);
                robot = body.Id();
            }
            // Switched on only now, so that joining and receiving a body cannot fail through a
            // damaged byte.
            rogue.Babbles(true);
            for (int tick = 0; tick < 600; ++tick)
            {
                for (int i = 0; i < 3; ++i)
                    rogue.Event();
                rogue.Command(robot);
                match.Tick();
                // Last names only the third event of the tick; an earlier one or the command may
                // be the cause.
                ASSERT_EQ(match.Errors(), std::vector<std::string>()) << "after " << rogue.Last << ", seed " << seed;
            }
            EXPECT_EQ(server.Get<Session>().Connections().size(), 3u) << "else it was not heard to the end";
        });
}

TEST(MatchFuzz, NothingThatAServerSaysCausesAnErrorInItsClients)
{
    babble(
        [](uint64_t seed)
        {
            const auto network = LocalNetwork::Make(seed);
            Gameplay client;
            GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::MultiplayerDuel);
            Session& session = client.Get<Session>();
            Babbler rogue(network->Server(), client, seed);
            const auto frames = [&](int count)
            {
                // The network moves first, so what was just sent can reach the client within the
                // same frame.
                for (; count > 0; --count)
                    network->Pass(1.0 / 60), client.Frames();
            };
            session.StartClient(network->Client());
            frames(2);
            rogue.Listen();
            rogue.Hello();
            frames(2);
            // The offer exists only if Hello has arrived, and at throws if it has not.
            session.Join(session.Offers().at(0).Id);
            rogue.LetIn();
            frames(2);
            ASSERT_TRUE(session.IsConnected());
            // The client may drop the connection over corrupt data, which ends the round without
            // failing it.
            for (int tick = 0; tick < 600 && session.IsConnected(); ++tick)
            {
                rogue.Event();
                // The cap keeps the scene below 40 entities before each creation, as the random
                // ends need not keep pace.
                if (tick % 8 == 0 && session.Entities().size() < 40)
                    rogue.Create();
                if (tick % 5 == 0)
                    rogue.End();
                rogue.Update();
                frames(1);
                ASSERT_EQ(client.Errors, std::vector<std::string>()) << "after " << rogue.Last << ", seed " << seed;
            }
        });
}

} // namespace tarnwick
