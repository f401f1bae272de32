#include "tests/net/schema/PacketFuzz.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTypes.h"
#include "net/schema/MoveCommand.h"
#include "net/schema/SchemaTypes.h"
#include "tests/net/schema/Samples.h"

namespace tarnwick
{

namespace
{
class Registrar : public GlobalListener
{
public:
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
};

/// Uses received data as a robot does: follows its position, predicts, and is corrected.
class FuzzedBody : public EntityBehaviourOf<State>
{
public:
    void Attached() override { BindPlaces(*State(), Self()); }
    void SimulateController() override { Net().QueueInput(*MoveCommand::Create()); }
    void ExecuteCommand(Command& command, bool) override
    {
        if (!std::isfinite(command.As<MoveCommand>().Input.MouseX))
            std::abort();
    }
    void OnLateFrame() override
    {
        if (!std::isfinite(Position().X) || !(std::abs(Forward().Length() - 1) < 0.01f))
            std::abort();
    }
};

/// Delivers the packets it was given, and discards everything sent.
class Script : public Transport
{
public:
    /// Shared, because the session destroys its transport when it drops a peer.
    std::shared_ptr<std::vector<Notice>> Notices = std::make_shared<std::vector<Notice>>();
    void Open() override {}
    bool Next(Notice& notice) override
    {
        if (_next == Notices->size())
            return false;
        notice = (*Notices)[_next++];
        return true;
    }
    void Send(int, std::span<const uint8_t>, bool) override {}
    void Drop(int) override {}
    int Ping(int) const override { return 0; }

private:
    size_t _next = 0;
};
} // namespace

void FuzzPackets(std::span<const uint8_t> input)
{
    if (input.empty())
        return;
    AppSettings settings;
    settings.IsQuiet = true;
    settings.Seed = 1;
    App app(settings);
    App::Entered here(app);
    app.Time.FixedFrame = 1.0f / 60;
    app.Log.Subscribe(
        [](const LogEntry& entry)
        {
            if (entry.Kind != LogKind::Error && entry.Kind != LogKind::Exception)
                return;
            std::fprintf(stderr, "a peer has caused an error: %s\n", entry.Text.c_str());
            std::abort();
        });
    AddSessionTypes(app.Types);
    app.Types.Add<Registrar, FuzzedBody>();
    auto& session = app.Add<Session>();
    AddSchema(session);
    app.World.Create("Registrar").Add<Registrar>();
    int id = 0;
    for (const auto& type : session.Schema.All())
        if (type && type->Kind == SchemaKind::State)
        {
            Object& root = app.World.CreateTemplate("");
            auto& entity = root.Add<Entity>();
            entity.TemplateId = ++id;
            entity.StateType = type->Name;
            root.Add<FuzzedBody>();
            session.AddTemplate(id, root);
        }

    auto transport = std::make_unique<Script>();
    std::vector<Transport::Notice>& notices = *transport->Notices;
    auto held = transport->Notices;
    auto say = [&](int peer, std::vector<uint8_t> bytes) {
        notices.push_back({Transport::Notice::Kind::ReliablePacket, peer, std::move(bytes)});
    };
    auto frame = [&] { app.Frame(1.0 / 60); };
    const bool isServer = input[0] % 2 == 0, isIn = input[0] < 0xF0;
    notices.push_back({Transport::Notice::Kind::Reached, 0, {}});
    if (isServer)
    {
        session.StartServer(std::move(transport));
        notices.push_back({Transport::Notice::Kind::Reached, 1, {}}); // gives the server somebody to forward events to
        for (int peer = isIn ? 0 : 1; peer <= 1; ++peer)
            say(peer, {4, 1, 0, 0, 0}); // asks to join, without a token
        frame();
        for (int each : {1, 5, 12})
            session.Instantiate(each).AssignControl(*session.Connections().at(0));
    }
    else
    {
        session.StartClient(std::move(transport));
        say(0, {11, 0, 9, 0, 0, 0, 0, 0, 0, 0, 0, 0}); // a server without a name
        frame();
        session.Join(9);
        if (isIn)
            say(0, {5, 2, 120, 0, 0, 0}); // accepts the client
        frame();
        if (session.IsConnected() != isIn)
            std::abort();
    }
    frame();
    for (size_t at = 1; at + 3 <= input.size();)
    {
        size_t length = std::min<size_t>(input[at + 1] | input[at + 2] << 8, input.size() - at - 3);
        auto bytes = input.subspan(at + 3, length);
        notices.push_back({input[at] & 1 ? Transport::Notice::Kind::ReliablePacket : Transport::Notice::Kind::Packet,
                           0,
                           {bytes.begin(), bytes.end()}});
        if (input[at] < 0x80)
            frame();
        at += 3 + length;
    }
    for (int i = 0; i < 3; ++i) // until smoothed values have changed
        frame();
}

} // namespace tarnwick
