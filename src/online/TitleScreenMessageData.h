#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// A message from the backend for the title screen.
struct TitleScreenMessageData
{
    std::string Title, Body, ButtonText, ButtonURL;
    /// In units of 100 ns since the year 1; 0 for no countdown.
    int64_t CountDownToDateTicks = 0;
    std::string CountdownContext, CountdownCompleteText, ImageURL;

    static void Describe(TypeOf<TitleScreenMessageData>& type);
};

/// A picture with a link.
struct ImageAndURLData
{
    std::string ImageURL, LinkURL;

    static void Describe(TypeOf<ImageAndURLData>& type);
};

} // namespace tarnwick
