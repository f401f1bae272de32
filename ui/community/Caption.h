#pragma once
#include <string>

namespace tarnwick
{

class Label;

/// Somebody's title, as far as the label has room for it; "…" stands for the rest.
void ShowCaption(Label& label, const std::string& title);

} // namespace tarnwick
