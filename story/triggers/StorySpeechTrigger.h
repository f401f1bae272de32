#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Something is said as the player comes by; once.
class StorySpeechTrigger : public Component
{
public:
    /// A sequence of the speech sheets.
    std::string SpeechID;

    static void Describe(TypeOf<StorySpeechTrigger>& type);

    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
