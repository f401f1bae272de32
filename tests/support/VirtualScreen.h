#pragma once

namespace tarnwick
{

/// Provides a screen for tests of what players see: a virtual one of 1280 × 720, which starts on the first call and
/// ends with the program. Returns false if none can be started. Skip such tests then. The first call can name an
/// extension that the screen then lacks.
bool HasVirtualScreen(const char* without = nullptr);

} // namespace tarnwick
