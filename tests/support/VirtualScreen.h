#pragma once

namespace tarnwick
{

/// A screen for tests of what players see: a virtual one of 1280 × 720, started at the first question and gone with the
/// program. False where none can be started; such tests are skipped.
bool HasVirtualScreen();

} // namespace tarnwick
