#pragma once
#include <string>

namespace tarnwick
{

/// Plays a baked level for a moment in a window, and writes one picture of it from six sides. False when the game
/// logged an error meanwhile.
bool LeavePictureOfLevel(const std::string& name, int difficulty, const std::string& file);

/// The same of one that stands nowhere but in `document`: once, through its LevelPreviewCamera, three by two.
bool LeavePictureOfScene(const std::string& document, const std::string& file);

} // namespace tarnwick
