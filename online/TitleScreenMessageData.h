#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// What the backend wants the title screen to say.
struct TitleScreenMessageData
{
    std::string Title, Body, ButtonText, ButtonURL;
    /// A moment; 0 for none.
    int64_t CountDownToDateTicks = 0;
    std::string CountdownContext, CountdownCompleteText, ImageURL;

    static void Describe(TypeOf<TitleScreenMessageData>& type);
};

/// A picture that leads somewhere.
struct ImageAndURLData
{
    std::string ImageURL, LinkURL;

    static void Describe(TypeOf<ImageAndURLData>& type);
};

} // namespace tarnwick
