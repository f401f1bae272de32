#pragma once
#include "engine/world/Object.h"

namespace tarnwick
{

class MechBodyPart;

/// Finds where the parts of a robot touch in its template. Used when templates are made, not by the game; see
/// tools/bodies.
namespace BodyPartConnector
{
/// Fills the part's ParentConnection with pairs of adjacent voxels. Each voxel is in at most one pair. Without a volume
/// further up, there is nothing to connect it to.
void Connect(MechBodyPart& part);
/// Connects all parts below `root`.
void ConnectAll(Object& root);
} // namespace BodyPartConnector

} // namespace tarnwick
