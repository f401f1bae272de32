#pragma once
#include <string>

namespace tarnwick
{

class Label;

/// Shows a title that somebody else has written. If it is too long for the label, it ends in "…".
void ShowCaption(Label& label, const std::string& title);

} // namespace tarnwick
