#pragma once
#include <string>

namespace tarnwick
{

/// Plays a baked level for a moment in a window, and writes one picture with six views of it. Returns false if the game
/// logged an error.
bool LeavePictureOfLevel(const std::string& name, int difficulty, const std::string& file);

/// Does the same for a level that exists only in `document`: a single view through its LevelPreviewCamera, three by
/// two.
bool LeavePictureOfScene(const std::string& document, const std::string& file);

} // namespace tarnwick
