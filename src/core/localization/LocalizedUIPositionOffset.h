#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

struct PositionOffsetForLanguage
{
    std::string LanguageCode;
    Vector2 PositionOffset;

    static void Describe(TypeOf<PositionOffsetForLanguage>& type)
    {
        type.Field("LanguageCode", &PositionOffsetForLanguage::LanguageCode);
        type.Field("PositionOffset", &PositionOffsetForLanguage::PositionOffset);
    }
};

/// Shifts an interface element slightly in some languages.
class LocalizedUIPositionOffset : public Component
{
public:
    std::vector<PositionOffsetForLanguage> LanguageOffsets;

    static void Describe(TypeOf<LocalizedUIPositionOffset>& type)
    {
        type.Field("LanguageOffsets", &LocalizedUIPositionOffset::LanguageOffsets);
    }
    void OnEnabled() override { refresh(); }
    void OnStarted() override;

private:
    void refresh();

    std::optional<Vector2> _startPosition;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
