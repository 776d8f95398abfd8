// The game's texts, in all of its languages. Each feature has a file for its English texts. Another language
// has a single file, text/LANGUAGE/all.xml, which its translator goes through from top to bottom:
//
//     <Text Id="2" Was="Cancel" Txt="Abbrechen"/>                  translated from this English
//     <Text Id="3" Was="Sell" Txt=""/>                             to be translated
//     <Text Id="4" Was="Sell" Now="Sell all" Txt="Verkaufen"/>     its English has changed: correct Txt,
//                                                                  then remove Was
#pragma once

#include <tinyxml2.h>

#include <map>
#include <string>
#include <vector>

class Languages {
public:
    void add(const std::string& language, const std::string& place, const tinyxml2::XMLElement& text);

    std::vector<std::string> all() const;
    // Returns the file that ships. Missing texts are in English, and so are outdated ones with other
    // placeholders. Throws a `Mistake` if a current translation has other placeholders than the English text.
    std::string shipped(const std::string& language) const;
    // Returns, for example, "de: 3 texts missing, 1 outdated", or nothing if the language is complete.
    std::string leftToDo(const std::string& language) const;
    // Returns the translator's file with all current texts. Existing translations stay.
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
