#pragma once
#include <functional>
#include <string>

namespace tarnwick
{

class Object;

/// Kept by the App. `Hear` is called for every template that has been read, before it is copied for the first time.
struct TemplateListener
{
    std::function<void(const std::string& path, Object& root)> Hear = [](const std::string&, Object&) {};
};

} // namespace tarnwick
