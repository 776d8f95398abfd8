// Templates for pictures and descriptions that differ only in a few values.
//
//     <Art>
//         <Set wood="#7A4E32"/>                                         values for all files
//         <Part name="barrel" x="0" hoop="#4C6A8D"> <path …/> </Part>   with defaults; used as <barrel x="12"/>
//         <Each id="1,4,6..9"> … </Each>                                inside it, id is each of these in turn
//         <Picture file="icon/{id}.png" width="96" height="96"> … </Picture>
//         <Add to="xml/node/NodeList.xml"> <Node Id="{id}"/> </Add>     below the root of a shared description,
//                                                                       or in="Entries": in its element Entries
//     </Art>
//
// <Use part="sign{kind}"/> uses the part of that name. <Inside/> in a part is replaced by what stands between
// the tags where the part is used. <Each> and parts can also be used inside drawings. So can <Let x="{…}"/>,
// which sets x for the elements after it, and if="…", on any element.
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
    // All files have to be read before the first is filled in, so that parts can be in any of them.
    void read(const std::string& name, const std::string& text);

    // Called with each finished text: a drawing, a description, or elements for a shared description. These
    // belong into its element `inside`, or else below its root.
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
    // Notes the values that the element `use` gives to the part, but that the part neither declares nor uses.
    void noteUnused(const Element& part, const Element& use, const Scope& inner);

    struct Source {
        std::string name;
        tinyxml2::XMLDocument document;
    };
    std::list<Source> m_sources;
    std::map<std::string, const Element*> m_parts;
    Scope m_shared;
    std::string m_place;
    // By the names of a part and of a value that it doesn't declare: the first element that gives it this
    // value; null if the part has used it.
    std::map<std::pair<std::string, std::string>, const Element*> m_unused;
    std::vector<const Element*>
        m_calls;  // the uses of the parts that are being filled in, the innermost last
};
