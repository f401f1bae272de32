#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Moves something while a speaker talks: a jaw, eyes that glow.
class ISpeechAnimator : public Component
{
};

} // namespace tarnwick
