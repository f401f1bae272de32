#include "net/schema/SchemaTypes.h"
#include "engine/session/Session.h"
#include "engine/world/TemplateListener.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/ArrowEvents.h"
#include "net/schema/BrassmothRoomProtocolToken.h"
#include "net/schema/ConnectProtocolToken.h"
#include "net/schema/CustomGameEvents.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/FPMoveCommand.h"
#include "net/schema/HazardStates.h"
#include "net/schema/LaserEvents.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/LevelStreamingEvents.h"
#include "net/schema/Listeners.h"
#include "net/schema/MatchEvents.h"
#include "net/schema/MatchStates.h"
#include "net/schema/MeleeEvents.h"
#include "net/schema/MoveCommand.h"
#include "net/schema/PlayerEvents.h"
#include "net/schema/PlayerStates.h"
#include "net/schema/RobotStates.h"
#include "net/schema/TestStates.h"

namespace tarnwick
{

namespace
{
template <class... T, class... A, class... B>
void add(Schema& schema, NetworkEvents<A...>, NetworkEvents<B...>)
{
    constexpr auto areDistinct = [](auto... ids)
    {
        std::array all{ids...};
        std::ranges::sort(all);
        return std::ranges::adjacent_find(all) == all.end();
    };
    static_assert(areDistinct(int{T::TypeId}..., int{A::TypeId}..., int{B::TypeId}...),
                  "two types have the same TypeId");
    schema.Add<T..., A..., B...>();
}
} // namespace

void AddSchema(Session& session)
{
    add<MoveCommand, FPMoveCommand, BattleCruiserState, GarbageBotState, PlayerInfoState, GameFlow1v1ManagerState,
        MultiplayerUpgradeBotState, MultiplayerSpawnSpoint, BattleRoyaleFinalZoneState, GrenadeState, MagnetState,
        ArenaCoopManagerState, BodyPartState, FirstPersonMoverState, MovingPlatformState, LevelState, MortarWalkerState,
        BattleRoyaleManagerState, BattleRoyaleTransportBotState, SawBladeState, SpikeTrapState, UpgradeDropRobotState,
        TimeAttackManagerState, TestBallState, CharacterState, BodyPartOnFire, RobotSectionsEvent>(
        session.Schema, EventsForAll(), EventsOfEntities());
    std::map<std::string, EntityTemplateId> ids;
    for (const EnumEntry& entry : EnumEntries<EntityTemplateTable::Ids>())
    {
        const std::string path = "entities/" + std::string(entry.Name);
        session.AddTemplate(ids[path] = static_cast<EntityTemplateId>(entry.Value), path);
    }
    App::Current().Kept<TemplateListener>().Hear = [ids](const std::string& path, Object& root)
    {
        if (auto id = ids.find(path); id != ids.end())
            if (Entity* entity = root.Find<Entity>())
                entity->TemplateId = id->second;
    };
}

void RegisterTokens(TokenClasses& tokens)
{
    tokens.Register<BrassmothRoomProtocolToken>();
    tokens.Register<ConnectProtocolToken>();
    tokens.Register<VoxelPositionsToken>();
    tokens.Register<UpgradeCollectionToken>();
    tokens.Register<FireSpreadToken>();
    tokens.Register<Vector3ListToken>();
    tokens.Register<ULongListToken>();
    tokens.Register<ByteArrayProtocolToken>();
}

} // namespace tarnwick
