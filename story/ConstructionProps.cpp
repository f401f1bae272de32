/*
 * Each function here consists of a single call to NotYet and leaves its arguments unused; none of
 * them reads or writes a field of the class.
 */
#include "story/ConstructionProps.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

void ConstructionProps::Describe(TypeOf<ConstructionProps>&) { NotYet(); }
void ConstructionProps::OverrideAnimationControllers(FirstPersonMover&) { NotYet(); }
void ConstructionProps::RestoreLegsAnimator() { NotYet(); }
void ConstructionProps::RestoreUpperAnimator() { NotYet(); }
void ConstructionProps::UnparentThingsForIncineration() { NotYet(); }
void ConstructionProps::RestoreUnparentedIncinerationObjects() { NotYet(); }

} // namespace tarnwick
