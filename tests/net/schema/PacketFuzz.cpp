#include "tests/net/schema/PacketFuzz.h"
#include "engine/session/EntityBehaviour.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTypes.h"
#include "net/schema/SchemaTypes.h"

namespace tarnwick
{

namespace
{
class Registrar : public GlobalListener
{
public:
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
};

class Body : public EntityBehaviour
{
};

/// Hands out what it was given, and forgets what is sent.
class Script : public Transport
{
public:
    /// Shared, because the session lets go of its transport when it gives up a peer.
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

void AddPacket(std::vector<uint8_t>& input, std::span<const uint8_t> packet, bool reliable)
{
    input.push_back(reliable);
    input.push_back(static_cast<uint8_t>(packet.size()));
    input.push_back(static_cast<uint8_t>(packet.size() >> 8));
    input.insert(input.end(), packet.begin(), packet.end());
}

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
    AddSessionTypes(app.Types);
    app.Types.Add<Registrar, Body>();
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
            root.Add<Body>();
            session.AddTemplate(id, root);
        }

    auto transport = std::make_unique<Script>();
    std::vector<Transport::Notice>& notices = *transport->Notices;
    auto held = transport->Notices;
    notices.push_back({Transport::Notice::Kind::Reached, 0, {}});
    auto frame = [&] { app.Frame(1.0 / 60); };
    bool isServer = input[0] % 2 == 0;
    if (isServer)
    {
        session.StartServer(std::move(transport));
        notices.push_back(
            {Transport::Notice::Kind::ReliablePacket, 0, {4, 1, 0, 0, 0}}); // asks to join, without a token
        frame();
        if (session.Connections().empty())
            std::abort();
        for (int each : {1, 5, 12})
            session.Instantiate(each).AssignControl(*session.Connections()[0]);
    }
    else
    {
        session.StartClient(std::move(transport));
        notices.push_back({Transport::Notice::Kind::ReliablePacket,
                           0,
                           {11, 0, 9, 0, 0, 0, 0, 0, 0, 0, 0, 0}}); // a server without a name
        frame();
        session.Join(9);
        notices.push_back({Transport::Notice::Kind::ReliablePacket, 0, {5, 2, 120, 0, 0, 0}}); // lets us in
        frame();
        if (!session.IsConnected())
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
        at += 3 + length;
        frame();
    }
    frame();
}

} // namespace tarnwick
