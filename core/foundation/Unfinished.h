#pragma once

namespace tarnwick
{

/// Opens the body of an operation that is still to be written, before its neutral answer. It does nothing.
inline void NotYet() {}

} // namespace tarnwick
