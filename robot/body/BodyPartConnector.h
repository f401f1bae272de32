#pragma once
#include "engine/world/Object.h"

namespace tarnwick
{

class MechBodyPart;

/// Finds where the parts of a robot hang together, from how its template stands. Part of making templates, not of the
/// game; see tools/bodies.
namespace BodyPartConnector
{
/// Fills the part's ParentConnection: pairs of voxels that lie side by side, each in one pair at the most. Without a
/// volume further up there is nothing to hang on.
void Connect(MechBodyPart& part);
/// All parts below.
void ConnectAll(Object& root);
} // namespace BodyPartConnector

} // namespace tarnwick
