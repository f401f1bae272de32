#pragma once
#include <functional>
#include <string>

namespace tarnwick
{

class Object;

/// Kept by the App: hears of every template that has been read, before anything is made of it.
struct TemplateListener
{
    std::function<void(const std::string& path, Object& root)> Hear = [](const std::string&, Object&) {};
};

} // namespace tarnwick
