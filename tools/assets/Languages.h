// What the game says, in each of its languages. English is written beside the features; another language is
// one file, text/LANGUAGE/all.xml, that its translator goes through from top to bottom:
//
//     <Text Id="2" Was="Cancel" Txt="Abbrechen"/>                  translated from this English
//     <Text Id="3" Was="Sell" Txt=""/>                             to be translated
//     <Text Id="4" Was="Sell" Now="Sell all" Txt="Verkaufen"/>     its English has changed: mend it, and take
//     Was out
#pragma once

#include <tinyxml2.h>

#include <map>
#include <string>
#include <vector>

class Languages {
public:
    void add(const std::string& language, const std::string& place, const tinyxml2::XMLElement& text);

    std::vector<std::string> all() const;
    // As it ships: what the language lacks is said in English. Stops at placeholders that the English text
    // doesn't have.
    std::string shipped(const std::string& language) const;
    // "de: 3 texts missing, 1 outdated"; nothing when all is well.
    std::string leftToDo(const std::string& language) const;
    // The translator's file, written anew: what is translated stays.
    std::string forTranslator(const std::string& language) const;

private:
    struct Text {
        std::string said, was, place;
        bool isOutdated(const std::string& english) const { return !was.empty() && was != english; }
    };
    using Texts = std::map<long, Text>;
    const Texts& of(const std::string& language) const;

    std::map<std::string, Texts> m_texts;
};
