#pragma once

namespace tarnwick
{

/// True if the driver offers OpenGL 3.3, with which desktops draw. Small and old machines often have a newer OpenGL ES
/// than OpenGL. Can only be asked while there is a Window.
bool HasDesktopGraphics();

} // namespace tarnwick
