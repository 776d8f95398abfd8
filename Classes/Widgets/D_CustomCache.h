// Custom controls: layouts of their own, used as one control. A class registered for a file name gives it
// behaviour.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <tuple>

#include "Classes/Widgets/D_Custom.h"

class D_Frame;

class D_CustomCache {
public:
    static D_CustomCache* Instance();

    // Returns a new control with the children that the file describes. Null without a file or frame. Copies a
    // template, which is built from the file at its first use.
    D_Custom* GetCustom(const std::string& file, D_Frame* frame, int width, int height);
    // Returns a new control without children: `D_ListBox` adds copies of its template's children.
    D_Custom* GetCustomForList(const std::string& file, int width, int height);
    void Clear() { m_templates.clear(); }

    using Creator = std::function<D_Custom*(float width, float height, const std::string& file)>;
    // A static object registers a class, so that it is known before any layout is loaded:
    //     static D_CustomCache::Register itemCanvas("ItemCanvas.xml",
    //                                               [](auto... a) { return makeControl<ItemCanvas>(a...); });
    struct Register {
        Register(const std::string& file, Creator creator);
    };

private:
    using CustomKey = std::tuple<std::string, int, int>;  // path, width, height

    std::map<CustomKey, engine::Ptr<D_Custom>> m_templates;
    std::map<std::string, Creator> m_creators;
};
