// Pictures and descriptions that are alike but for a few values: written once, filled in many times.
//
//     <Art>
//         <Set wood="#7A4E32"/>                                         values for everybody
//         <Part name="barrel" x="0" hoop="#4C6A8D"> <path …/> </Part>   with defaults; used as <barrel x="12"/>
//         <Each id="1,4,6..9"> … </Each>                                inside it, id is each of these in turn
//         <Picture file="icon/{id}.png" width="96" height="96"> … </Picture>
//         <Add to="xml/node/NodeList.xml"> <Node Id="{id}"/> </Add>     below the root of a shared description,
//                                                                       or in="Entries": in its element Entries
//     </Art>
//
// <Use part="sign{kind}"/> is the part of that name.
// <Each> and parts work inside drawings too, as do <Let x="{…}"/> for the elements that follow, if="…" on any
// element, and <Inside/>, where a part wants what its user wrote between its tags.
#pragma once

#include <tinyxml2.h>

#include <functional>
#include <list>
#include <map>
#include <string>
#include <vector>

#include "tools/assets/Expression.h"

class Templates {
public:
    // Every file is read before the first is filled in, so that parts may lie anywhere.
    void read(const std::string& name, const std::string& text);

    // The finished texts: of a drawing, of a description, and what goes into a shared one: into the named
    // element, or below the root.
    std::function<void(const std::string& path, std::string svg)> picture;
    std::function<void(const std::string& path, std::string text)> file;
    std::function<void(const std::string& path, const std::string& inside, std::string elements)> addition;
    void fillIn();
    // The file that is being filled in.
    const std::string& place() const { return m_place; }

private:
    using Element = tinyxml2::XMLElement;
    void top(const Element& element, Scope& scope);
    void content(const Element& element, Scope& scope, std::string& out);
    void write(const Element& element, Scope& scope, std::string& out);
    void each(const Element& element, const Scope& scope, const std::function<void(Scope&)>& run);

    struct Source {
        std::string name;
        tinyxml2::XMLDocument document;
    };
    std::list<Source> m_sources;
    std::map<std::string, const Element*> m_parts;
    Scope m_shared;
    std::string m_place;
    std::vector<const Element*> m_calls;  // the parts being filled in, as they were used
};
