#include "online/TitleScreenMessageData.h"

namespace tarnwick
{

void TitleScreenMessageData::Describe(TypeOf<TitleScreenMessageData>& type)
{
    using T = TitleScreenMessageData;
    type.Field("Title", &T::Title);
    type.Field("Body", &T::Body);
    type.Field("ButtonText", &T::ButtonText);
    type.Field("ButtonURL", &T::ButtonURL);
    type.Field("CountDownToDateTicks", &T::CountDownToDateTicks);
    type.Field("CountdownContext", &T::CountdownContext);
    type.Field("CountdownCompleteText", &T::CountdownCompleteText);
    type.Field("ImageURL", &T::ImageURL);
}

void ImageAndURLData::Describe(TypeOf<ImageAndURLData>& type)
{
    type.Field("ImageURL", &ImageAndURLData::ImageURL);
    type.Field("LinkURL", &ImageAndURLData::LinkURL);
}

} // namespace tarnwick
