/*
 * Registers the fields of a tween for data files and converts them into the settings that the
 * engine's tweens take.
 */
#include "core/input/TweenHash.h"

namespace tarnwick
{

void TweenHash::Describe(TypeOf<TweenHash>& type)
{
    type.Field("EaseType", &TweenHash::EaseType);
    type.Field("TimeToTravel", &TweenHash::TimeToTravel);
    type.Field("Speed", &TweenHash::Speed);
    type.Field("Delay", &TweenHash::Delay);
    type.Field("IsLocal", &TweenHash::IsLocal);
    type.Field("IgnoreTimeScale", &TweenHash::IgnoreTimeScale);
}

TweenSettings TweenHash::GetHash() const
{
    TweenSettings settings;
    settings.Ease = EaseType;
    // A TimeToTravel of 0 or -2 becomes 1, and so does 3 if IgnoreTimeScale is set.
    settings.Time = IgnoreTimeScale || TimeToTravel <= 0 ? 1 : TimeToTravel;
    settings.Delay = std::max(0.0f, Delay);
    settings.IsLocal = IsLocal;
    settings.IgnoresTimeScale = IgnoreTimeScale;
    return settings;
}

} // namespace tarnwick
