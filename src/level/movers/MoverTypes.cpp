#include "level/movers/MoverTypes.h"
#include "level/movers/LevelEditorElevator.h"
#include "level/movers/MoveGroup.h"
#include "level/movers/MoveGroupMember.h"
#include "level/movers/MovingPlatformManager.h"
#include "level/movers/SlidingDoor.h"
#include "level/movers/StraightMovers.h"
#include "level/movers/TwoPositionMover.h"

namespace tarnwick
{

void AddMoverTypes(Types& types)
{
    types.Add<LevelEditorElevator, SlidingDoor, SlidingDoorCloser, SlidingDoorQuickOpener, TwoPositionMover,
              WinLevelMoveTrigger, SimplePositionMover, LinearWaypointMover, MovingPlatformManager, MoveGroup,
              MoveGroupMember>();
}

} // namespace tarnwick
