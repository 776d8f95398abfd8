// Makes the shipped files from assets/: assets SOURCE TARGET CODE. Only changed files are made again. With
// assets --texts LANGUAGE SOURCE it updates a translator's file (Languages.h).
//
//     art/, tables/    drawings, descriptions and tables from templates (Templates.h)
//     sound/*.xml      scores (Sounds.h), which also become the table of sounds
//     text/LANGUAGE/   the texts, a file for each feature, joined to qz_data/text_LANGUAGE.xml
//     qz_data/, xml/   tables and descriptions, packed (Packing.h)
//     ui/FEATURE/      layouts; all of them are shipped in ui/, mirrored in ui/arab/ for Arabic, and mirrored
//                      back in ui/left/ (Mirror.h)
//     config.xml       ships once more for each language of font/lang.xml
//     *.svg            single drawings
//
// Everything else ships as it is. CODE is searched for the names of pictures that don't exist.
#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <mutex>
#include <sstream>
#include <thread>

#include "tools/assets/Languages.h"
#include "tools/assets/Mirror.h"
#include "tools/assets/Missing.h"
#include "tools/assets/Packing.h"
#include "tools/assets/Pictures.h"
#include "tools/assets/Sounds.h"
#include "tools/assets/Templates.h"

namespace fs = std::filesystem;

namespace {

// Has to be raised when the same sources make other pictures or sounds, so that all of them are made again.
constexpr int makerVersion = 1;

std::string read(const fs::path& path) {
    std::stringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

using Element = tinyxml2::XMLElement;
template <class Function>
void forEachChild(const std::string& place, const std::string& xml, Function&& function) {
    tinyxml2::XMLDocument document;
    if (document.Parse(xml.data(), xml.size()) != tinyxml2::XML_SUCCESS)
        throw Mistake(place + ": " + document.ErrorStr());
    for (auto e = document.RootElement()->FirstChildElement(); e; e = e->NextSiblingElement()) function(*e);
}

std::string print(const Element& element) {
    tinyxml2::XMLPrinter printer(nullptr, true);
    element.Accept(&printer);
    return printer.CStr();
}

// If two rows of a list had the same number, only the last one would be used, and nobody would find out why
// the first one has no effect.
void refuseDoubleNumbers(const std::string& path, const std::string& xml) {
    std::set<std::string> numbers;
    forEachChild("assets/" + path, xml, [&](const Element& row) {
        const tinyxml2::XMLAttribute* first = row.FirstAttribute();
        const std::string name = first ? first->Name() : "";
        if ((name == "id" || name == "Id") && !numbers.insert(first->Value()).second)
            throw Mistake("assets/" + path + " has the number " + first->Value() + " twice");
    });
}

// Only the sources have a folder for each feature: the game finds a layout by the name of its file.
std::string shippedName(const fs::path& path) {
    const std::string folder = path.parent_path().generic_string();
    const bool feature = folder.starts_with("ui/") && folder.size() > 3 && std::isupper(uint8_t(folder[3]));
    return feature ? "ui/" + path.filename().string() : path.generic_string();
}

class Shipment {
public:
    explicit Shipment(const fs::path& source);

    const Languages& languages() const { return m_languages; }
    // Joins, mirrors and packs what has been read.
    void finish();
    void write(const fs::path& target) const;
    void reportMissing(const fs::path& code, const fs::path& record) const;

private:
    void addText(const std::string& language, const std::string& place, const std::string& xml);
    void shipLanguages();
    void mirrorLayouts();
    void addSounds(const std::string& place, const std::string& xml);

    Files m_files, m_drawings, m_scores;  // drawings and scores still have to be turned into files
    std::vector<std::pair<std::string, std::string>> m_texts;
    Languages m_languages;
    std::set<std::string> m_spoken;               // the languages that ship
    std::map<std::string, std::string> m_sounds;  // by id: the attributes `TimeGap` and `Path`
};

Shipment::Shipment(const fs::path& source) {
    const auto add = [](Files& files, const std::string& path, std::string content) {
        const auto [made, isNew] = files.try_emplace(path, std::move(content));
        if (!isNew && made->second != content) throw Mistake("something else is called " + path + ", too");
    };
    Templates templates;
    templates.picture = [=, this](const std::string& path, std::string svg) {
        add(m_drawings, path, std::move(svg));
    };
    templates.file = [=, this](const std::string& path, std::string text) {
        add(m_files, path, path.ends_with(".data") ? packed(text) : std::move(text));
    };
    std::map<std::pair<std::string, std::string>, std::string>
        additions;  // by file, and by the element in it
    templates.addition = [&](const std::string& path, const std::string& inside,
                             const std::string& elements) {
        // With <Add to="text/en"> the name of a thing can be written beside the thing.
        if (path.starts_with("text/"))
            addText(path.substr(5), templates.place(), "<Texts>" + elements + "</Texts>");
        else
            additions[{path, inside}] += elements;
    };

    std::set<fs::path> paths;  // in the same order everywhere
    for (const auto& entry : fs::recursive_directory_iterator(source))
        if (entry.is_regular_file()) paths.insert(entry.path().lexically_relative(source));
    for (const fs::path& path : paths) {
        const std::string name = path.generic_string();
        std::string content = read(source / path);
        const bool xml = path.extension() == ".xml";
        if (xml && (name.starts_with("art/") || name.starts_with("tables/")))
            templates.read("assets/" + name, content);
        else if (xml && name.starts_with("sound/"))
            addSounds("assets/" + name, content);
        else if (xml && name.starts_with("text/"))
            addText(path.parent_path().filename(), "assets/" + name, content);
        else if (path.extension() == ".svg")
            m_drawings[fs::path(path).replace_extension(".png")] = std::move(content);
        else if (!m_files.emplace(shippedName(path), std::move(content)).second)
            throw Mistake("assets/" + name + ": another feature has a layout of that name");
    }
    templates.fillIn();
    for (const auto& [place, elements] : additions) {
        const auto& [path, inside] = place;
        std::string& text = m_files[path];
        const size_t end = text.rfind("</" + inside);
        if (end == std::string::npos)
            throw Mistake("assets/" + path + " needs " +
                          (inside.empty() ? "a root" : "<" + inside + "> with something in it") +
                          ", so that elements can be added");
        text.insert(end, elements);
    }
}

void Shipment::finish() {
    shipLanguages();
    if (!m_sounds.empty()) {
        std::string table = "<Sounds><Group Type=\"0\">";
        for (const auto& [id, sound] : m_sounds) table += "<Sound ID=\"" + id + "\" " + sound + "\"/>";
        m_files["sound/sound.xml"] = table + "</Group></Sounds>";
    }
    for (const auto& [path, content] : m_files) {
        if (!path.ends_with(".xml")) continue;
        m_texts.emplace_back("assets/" + path, content);
        if (path.starts_with("xml/act/")) refuseDoubleNumbers(path, content);
    }
    mirrorLayouts();
    scrambleTables(m_files);
    packDescriptions(m_files);
}

void Shipment::addText(const std::string& language, const std::string& place, const std::string& xml) {
    forEachChild(place, xml, [&](const Element& text) { m_languages.add(language, place, text); });
}

// Ships all languages that have texts, and those in the edition's list, even without any translation.
void Shipment::shipLanguages() {
    constexpr const char *list = "font/lang.xml", *configuration = "config.xml";
    const auto ship = [this](const std::string& language) {
        m_spoken.insert(language);
        m_files["qz_data/text_" + language + ".xml"] = m_languages.shipped(language);
    };
    for (const std::string& language : m_languages.all()) ship(language);
    if (!m_files.contains(list)) return;
    forEachChild(list, m_files[list], [&](const Element& element) {
        const fs::path file = element.Attribute("file") ? element.Attribute("file") : "";
        const std::string name = file.stem().string();  // text_de
        const size_t begin = name.find('_') + 1;
        if (begin == 0)
            throw Mistake(std::string(list) + ": a language wants a file such as qz_data/text_de.xml");
        const std::string language = name.substr(begin);
        if (!m_files.contains(file.generic_string())) ship(language);
        if (m_files.contains(configuration))
            m_files.try_emplace("config_" + language + ".xml", m_files[configuration]);
    });
}

void Shipment::mirrorLayouts() {
    Files variants;
    for (const auto& [path, content] : m_files) {
        if (!path.starts_with("ui/") || !path.ends_with(".xml")) continue;
        variants["ui/arab/" + path.substr(3)] = mirrored(content);
        variants["ui/left/" + path.substr(3)] = turnedBack(content);
    }
    m_files.merge(variants);
}

void Shipment::addSounds(const std::string& place, const std::string& xml) {
    forEachChild(place, xml, [&](const Element& sound) {
        const char *id = sound.Attribute("id"), *name = sound.Attribute("name");
        if (!id || !name) throw Mistake(place + ": a sound wants an id and a name");
        const std::string path = std::string("sound/") + name + (isMusic(sound) ? ".ogg" : ".wav");
        m_scores[path] = print(sound);
        std::string& entry = m_sounds[id];
        entry = entry.empty() ? (sound.Attribute("gap") ? "TimeGap=\"1\" " : "") + ("Path=\"" + path)
                              : entry + ";" + path;
    });
}

void Shipment::write(const fs::path& target) const {
    // Hashes of the sources from which the files were made the last time.
    const fs::path record = target.string() + ".made";
    std::map<std::string, size_t> before, now;
    std::ifstream old(record);
    for (std::pair<size_t, std::string> line; old >> line.first >> std::ws && std::getline(old, line.second);)
        before[line.second] = line.first;

    struct Job {
        std::string path;
        std::function<std::string()> make;
    };
    std::vector<Job> jobs;
    auto plan = [&](const Files& files, auto make) {
        for (const auto& [path, content] : files) {
            now[path] = std::hash<std::string>()(content) + makerVersion;
            if (auto made = before.find(path);
                made == before.end() || made->second != now[path] || !fs::exists(target / path))
                jobs.push_back({path, [&content, &path, make] { return make(content, path); }});
        }
    };
    plan(m_files, [](const std::string& content, const std::string&) { return content; });
    plan(m_drawings, drawPicture);
    plan(m_scores, [](const std::string& content, const std::string&) { return playScore(content); });

    std::atomic<size_t> next = 0;
    std::mutex lock;
    std::string problems;
    auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                const std::string bytes = jobs[i].make();
                fs::create_directories((target / jobs[i].path).parent_path());
                std::ofstream(target / jobs[i].path, std::ios::binary) << bytes;
            } catch (const Mistake& mistake) {
                std::lock_guard guard(lock);
                problems += jobs[i].path + ": " + mistake.what() + "\n";
            }
        }
    };
    std::vector<std::thread> helpers(std::max(1u, std::thread::hardware_concurrency() / 2));
    for (std::thread& helper : helpers) helper = std::thread(work);
    for (std::thread& helper : helpers) helper.join();
    if (!problems.empty()) throw Mistake(problems);

    // Deletes files without a source, so that the game doesn't find them by accident.
    for (const auto& [path, hash] : before)
        if (!now.contains(path)) fs::remove(target / path);
    std::ofstream out(record);
    for (const auto& [path, hash] : now) out << hash << " " << path << "\n";
}

void Shipment::reportMissing(const fs::path& code, const fs::path& record) const {
    std::set<std::string> made;
    for (const Files* files : {&m_files, &m_drawings, &m_scores})
        for (const auto& [path, content] : *files) made.insert(path);
    std::string report;
    for (const std::string& line : missingFiles(code, made, m_texts))
        report += "not made by anybody: " + line + "\n";
    for (const std::string& language : m_spoken) report += m_languages.leftToDo(language);
    const std::string before = "\n" + read(record);
    std::ofstream(record) << report;
    // Prints only new lines. If each build repeated all of them, nobody would read them.
    std::istringstream lines(report);
    for (std::string line; std::getline(lines, line);)
        if (before.find("\n" + line + "\n") == std::string::npos) std::cout << line << "\n";
}

}  // namespace

// For builds with the address sanitizer: the system's font library leaks 288 bytes when it reads its
// settings.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

int main(int argc, char** argv) {
    if (argc != 4) {
        std::cerr << "usage: assets SOURCE TARGET CODE, or assets --texts LANGUAGE SOURCE\n";
        return 2;
    }
    try {
        if (argv[1] == std::string("--texts")) {
            const std::string language = argv[2];
            const fs::path file = argv[3] / fs::path("text") / language / "all.xml";
            const Shipment shipment(argv[3]);
            const std::string texts = shipment.languages().forTranslator(language);
            fs::create_directories(file.parent_path());
            std::ofstream(file, std::ios::binary) << texts;
            std::cout << file.string() << " is written anew\n" << shipment.languages().leftToDo(language);
            return 0;
        }
        const fs::path target = argv[2];
        Shipment shipment(argv[1]);
        shipment.finish();
        shipment.write(target);
        shipment.reportMissing(argv[3], target.string() + ".missing");
    } catch (const Mistake& mistake) {
        std::cerr << "assets: " << mistake.what() << "\n";
        return 1;
    }
}
