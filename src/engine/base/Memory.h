#pragma once

namespace tarnwick
{

/// Returns freed memory to the system. Takes 20 ms or more, so call it only where nobody notices that.
void ReturnFreedMemory();

} // namespace tarnwick
