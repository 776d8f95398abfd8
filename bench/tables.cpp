// Loads all static tables, from the shipped files to rows in memory, compared with tinyxml2, which only
// parses the same bytes. The goal is at most 1.25 times its time.
#include <benchmark/benchmark.h>
#include <tinyxml2.h>

#include <memory>

#include "Classes/Data/StaticDB.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Languages.h"
#include "bench/ShippedFiles.h"
#include "engine/files/Files.h"

namespace {

void loadTables(benchmark::State& state) {
    useShippedFiles();
    for (auto _ : state) {
        auto db = std::make_unique<StaticDB>();
        db->Init();
        for (int32_t step = 0; !db->InitData(step);) {
        }
        state.PauseTiming();  // deleting the tables isn't measured
        db.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(loadTables)->Unit(benchmark::kMillisecond);

void parseOnly(benchmark::State& state) {
    useShippedFiles();
    StaticDB db;
    db.Init();
    std::vector<std::string> files = {db.GetLangInfo(Language::English)->file, "qz_data/Summon.xml"};
    for (int id = 1; id <= db.lastTable(); ++id)
        if (std::string file = db.fileOf(id); !file.empty()) files.push_back(file);
    for (std::string& file : files) {
        const std::string path = file;
        file = engine::readFile(path).value_or("");
        Tinyxml_loader::EncryptXML2(path, file);
    }
    for (auto _ : state)
        for (const std::string& bytes : files) {
            tinyxml2::XMLDocument document;
            document.Parse(bytes.data(), bytes.size());
            benchmark::DoNotOptimize(document.RootElement());
        }
}
BENCHMARK(parseOnly)->Unit(benchmark::kMillisecond);

}  // namespace
