/*
 * Asks glibc to release free heap memory; elsewhere it does nothing.
 */
#include "engine/base/Memory.h"
#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace tarnwick
{

void ReturnFreedMemory()
{
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

} // namespace tarnwick
