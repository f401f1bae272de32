#include "tests/match/StageMatch.h"
#include "core/input/InputManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/PlayerCameraManager.h"

namespace tarnwick
{

StageMatch::StageMatch(int clients, GameMode mode)
{
    for (int i = 0; i <= clients; ++i)
    {
        Stage& peer = *_peers.emplace_back(std::make_unique<Stage>());
        peer.Own.SetMode(mode);
        peer.Own.AddManager<InputManager>();
        PlayerCameraManager::Instance()->MechCameraTransformTemplate =
            peer.Own.Resources.Template("robots/PlayerCamera");
        if (i == 0)
        {
            TheSession().StartServer(_network->Server(), "here");
            continue;
        }
        const Session& session = TheSession();
        TheSession().StartClient(_network->Client());
        if (!Until([&] { return !session.Offers().empty(); }))
            throw std::runtime_error("a client cannot find the server");
        TheSession().Join(session.Offers()[0].Id);
        if (!Until([&] { return session.IsConnected(); }))
            throw std::runtime_error("a client cannot join");
    }
}

StageMatch::~StageMatch()
{
    while (!_peers.empty())
        _peers.pop_back();
}

bool StageMatch::Until(const std::function<bool()>& condition, double seconds)
{
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i)
    {
        if (condition())
            return true;
        _network->Pass(step);
        for (const auto& peer : _peers)
            peer->In([&] { peer->Own.Frames(); });
    }
    return condition();
}

FirstPersonMover& StageMatch::Spawn(int client, const std::string& playFabID, const Vector3& position)
{
    App::Entered server((*this)[0].Own);
    Entity& entity = TheSession().Instantiate(EntityTemplateTable::Mech_Player, Placement(position));
    FirstPersonMover& robot = *entity.Find<FirstPersonMover>();
    robot.GetState()->PlayFabID = playFabID;
    robot.GetState()->HasConstructionFinished = true;
    if (client > 0)
        entity.AssignControl(*TheSession().Connections()[static_cast<size_t>(client) - 1]);
    return robot;
}

} // namespace tarnwick
