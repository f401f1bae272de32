/*
 * Registers the concrete block constructors, whether plain, tiled or wedge-shaped; the base
 * classes that they derive from are left out of the list.
 */
#include "level/blocks/BlockTypes.h"
#include "level/blocks/PlainConstructors.h"
#include "level/blocks/TiledConstructors.h"
#include "level/blocks/WedgeConstructors.h"

namespace tarnwick
{

void AddBlockTypes(Types& types)
{
    types.Add<RampConstructor, PlatformConstructor, TileTopConstructor, TileFullConstructor, TileMultiConstructor,
              WedgeConstructor, WedgeCornerConstructor, PlaneConstructor, LavaConstructor, ConveyorConstructor>();
}

} // namespace tarnwick
