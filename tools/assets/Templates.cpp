#include "tools/assets/Templates.h"

#include <vector>

using Element = tinyxml2::XMLElement;

namespace {

std::string attribute(const Element& element, const char* name) {
    const char* value = element.Attribute(name);
    if (!value) throw Mistake(std::string("<") + element.Name() + "> wants " + name + "=\"…\"");
    return value;
}

std::string escaped(const std::string& text) {
    std::string result;
    for (char c : text)
        if (c == '&')
            result += "&amp;";
        else if (c == '<')
            result += "&lt;";
        else if (c == '"')
            result += "&quot;";
        else
            result += c;
    return result;
}

// Returns a number if the text is one, so that expressions can calculate with it.
Value read(const std::string& text) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    return text.empty() || *end ? Value(text) : Value(number);
}

void set(const Element& element, const Scope& from, Scope& to, const char* except = nullptr) {
    for (auto a = element.FirstAttribute(); a; a = a->Next())
        if (!except || strcmp(a->Name(), except) != 0) {
            Value value = read(fill(a->Value(), from));
            to.values[a->Name()] = std::move(value);
        }
}

// Sets the values that the user of a part has given, and defaults for the others. A default may be calculated
// from given values.
void call(const Element& use, const Element& part, const Scope& outside, Scope& inner) {
    set(use, outside, inner, "if");
    for (auto a = part.FirstAttribute(); a; a = a->Next())
        if (std::string_view(a->Name()) != "name" && !inner.values.contains(a->Name())) {
            Value value = read(fill(a->Value(), inner));
            inner.values[a->Name()] = std::move(value);
        }
}

bool wanted(const Element& element, const Scope& scope) {
    const char* condition = element.Attribute("if");
    return !condition || toNumber(evaluate(condition, scope)) != 0;
}

// Returns the values of a list such as "1,4,6..9".
std::vector<Value> list(const std::string& text) {
    std::vector<Value> values;
    for (size_t at = 0; at <= text.size();) {
        const size_t end = std::min(text.find(',', at), text.size());
        const std::string entry = text.substr(at, end - at);
        const size_t dots = entry.find("..");
        if (dots == std::string::npos)
            values.push_back(read(entry));
        else
            for (double n = std::stod(entry), last = std::stod(entry.substr(dots + 2)); n <= last; ++n)
                values.push_back(n);
        at = end + 1;
    }
    return values;
}

}  // namespace

void Templates::read(const std::string& name, const std::string& text) {
    Source& source = m_sources.emplace_back();
    source.name = name;
    if (source.document.Parse(text.data(), text.size()) != tinyxml2::XML_SUCCESS)
        throw Mistake(name + ": " + source.document.ErrorStr());
    for (auto e = source.document.RootElement()->FirstChildElement(); e; e = e->NextSiblingElement()) {
        if (std::string_view(e->Name()) == "Set") set(*e, m_shared, m_shared);
        if (std::string_view(e->Name()) != "Part") continue;
        const std::string part = attribute(*e, "name");
        if (!m_parts.emplace(part, e).second) throw Mistake(name + ": another part is named " + part);
    }
}

void Templates::fillIn() {
    for (const Source& source : m_sources) {
        const Element* current = nullptr;
        m_place = source.name;
        try {
            for (auto e = source.document.RootElement()->FirstChildElement(); e;
                 e = e->NextSiblingElement()) {
                current = e;
                Scope scope(&m_shared);
                top(*e, scope);
            }
        } catch (const Mistake& mistake) {
            throw Mistake(source.name + ":" + std::to_string(current->GetLineNum()) + ": " + mistake.what());
        }
    }
    std::string unused;
    for (const Source& source : m_sources)
        for (const auto& [value, use] : m_unused)
            if (use && use->GetDocument() == &source.document)
                unused += "\n" + source.name + ":" + std::to_string(use->GetLineNum()) + ": <" + value.first +
                          "> never uses " + value.second;
    if (!unused.empty()) throw Mistake("values that their parts neither declare nor use:" + unused);
}

void Templates::noteUnused(const Element& part, const Element& use, const Scope& inner) {
    for (auto a = use.FirstAttribute(); a; a = a->Next()) {
        const std::string name = a->Name();
        if (name == "if" || name == "part" || part.Attribute(a->Name())) continue;
        const Element*& first = m_unused.try_emplace({attribute(part, "name"), name}, &use).first->second;
        if (inner.used.contains(name)) first = nullptr;
    }
}

void Templates::each(const Element& element, const Scope& scope, const std::function<void(Scope&)>& run) {
    auto first = element.FirstAttribute();
    if (!first) throw Mistake("<Each> wants a name with a list of values");
    for (const Value& value : list(fill(first->Value(), scope))) {
        Scope inner(&scope);
        inner.values[first->Name()] = value;
        run(inner);
    }
}

void Templates::top(const Element& element, Scope& scope) {
    const std::string_view name = element.Name();
    if (name == "Set" || name == "Part" || !wanted(element, scope)) return;
    auto inside = [&](Scope& inner) {
        for (auto e = element.FirstChildElement(); e; e = e->NextSiblingElement()) top(*e, inner);
    };
    if (name == "Each") return each(element, scope, inside);
    if (name == "Let") return set(element, scope, scope);

    std::string out;
    if (name == "Picture") {
        Scope inner(&scope);
        set(element, scope, inner, "file");
        const double width = toNumber(inner.values["width"]), height = toNumber(inner.values["height"]);
        content(element, inner, out);
        // A large picture may be cut into squares, each in a file of its own.
        const double tile = inner.values.contains("cut") ? toNumber(inner.values["cut"]) : 0;
        for (double row = 0; row == 0 || (tile && row * tile < height); ++row)
            for (double column = 0; column == 0 || (tile && column * tile < width); ++column) {
                inner.values["row"] = row;
                inner.values["column"] = column;
                const std::string place = toText(column * tile) + " " + toText(row * tile) + " ";
                const std::string w = toText(tile ? tile : width), h = toText(tile ? tile : height);
                picture(fill(attribute(element, "file"), inner),
                        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + w + "\" height=\"" + h +
                            "\" viewBox=\"" + place + w + " " + h + "\">" + out + "</svg>");
            }
    } else if (name == "File") {
        content(element, scope, out);
        file(fill(attribute(element, "name"), scope), out);
    } else if (name == "Add") {
        content(element, scope, out);
        const char* inside = element.Attribute("in");
        addition(fill(attribute(element, "to"), scope), inside ? inside : "", out);
    } else if (auto part = m_parts.find(std::string(name)); part != m_parts.end()) {
        // A part that contains whole pictures.
        Scope inner(&scope);
        call(element, *part->second, scope, inner);
        m_calls.push_back(&element);
        for (auto e = part->second->FirstChildElement(); e; e = e->NextSiblingElement()) top(*e, inner);
        m_calls.pop_back();
        noteUnused(*part->second, element, inner);
    } else {
        throw Mistake("<" + std::string(name) + "> means nothing here");
    }
}

void Templates::content(const Element& element, Scope& scope, std::string& out) {
    for (auto node = element.FirstChild(); node; node = node->NextSibling()) {
        if (auto text = node->ToText()) out += escaped(fill(text->Value(), scope));
        if (auto child = node->ToElement()) write(*child, scope, out);
    }
}

void Templates::write(const Element& element, Scope& scope, std::string& out) {
    if (!wanted(element, scope)) return;
    std::string name = element.Name();
    const bool computed = name == "Use";
    if (computed) name = fill(attribute(element, "part"), scope);
    if (name == "Let") return set(element, scope, scope, "if");
    if (name == "Each") return each(element, scope, [&](Scope& inner) { content(element, inner, out); });
    if (auto part = m_parts.find(name); part != m_parts.end()) {
        Scope inner(&scope);
        call(element, *part->second, scope, inner);
        m_calls.push_back(&element);
        content(*part->second, inner, out);
        m_calls.pop_back();
        noteUnused(*part->second, element, inner);
        return;
    }
    if (name == "Inside") {
        if (m_calls.empty()) throw Mistake("<Inside/> stands outside a part");
        const Element* call = m_calls.back();
        m_calls.pop_back();
        Scope inner(&scope);
        content(*call, inner, out);
        m_calls.push_back(call);
        return;
    }
    out += "<" + name;
    for (auto a = element.FirstAttribute(); a; a = a->Next())
        if (std::string_view(a->Name()) != "if" && !(computed && std::string_view(a->Name()) == "part"))
            out += std::string(" ") + a->Name() + "=\"" + escaped(fill(a->Value(), scope)) + "\"";
    if (element.NoChildren()) {
        out += "/>";
        return;
    }
    out += ">";
    Scope inner(&scope);
    content(element, inner, out);
    out += "</" + name + ">";
}
