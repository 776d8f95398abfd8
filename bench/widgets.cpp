// Opens a layout of 200 controls, with the goal of less than a frame, and scrolls a list of 500 rows, with
// the goal of no allocations. The layout is compared with tinyxml2, which only parses the same bytes. The
// lists are compared with nothing: other toolkits also draw while they scroll, which would count most.
#include <benchmark/benchmark.h>
#include <tinyxml2.h>

#include <filesystem>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "bench/Allocations.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"

using namespace engine;

namespace {

struct Window : Application {
    void launched() override {
        auto* scene = autoreleased(new Node);
        Director::runScene(scene);
        D_UI::Instance()->Init(scene);
    }
    void background() override {}
    void foreground() override {}
};

std::string folder() { return std::filesystem::temp_directory_path().string() + "/"; }

void start() {
    auto assets = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "assets/";
    hostFolders(assets, folder());
    g_strFontRoot = "font/";
    hostInit(1024, 768, []() -> std::unique_ptr<Application> { return std::make_unique<Window>(); });
}

// Twenty rows of ten controls: labels, pictures and canvases, as a full screen has them.
std::string writeLayout() {
    std::string layout = R"(<Layout Name="Large" W="1024" H="768">)";
    for (int row = 0; row < 20; ++row) {
        std::string y = std::to_string(row * 38);
        layout += R"(<Canvas Name="Row)" + std::to_string(row) + R"(" Y=")" + y +
                  R"(" W="1024" H="36" Touch="1" Background="{1,ui/base/row.png}">)";
        for (int i = 0; i < 5; ++i) {
            std::string x = std::to_string(i * 200), n = std::to_string(i);
            layout += R"(<Label Name="Text)" + n + R"(" X=")" + x +
                      R"(" W="150" H="36" BmpFont="font_2.fnt" FSize="22" Text="Great Lamp"/>)";
            if (i < 4)
                layout += R"(<Image Name="Icon)" + n + R"(" X=")" + x +
                          R"(" W="32" H="32" Image="ui/base/coin.png"/>)";
        }
        layout += "</Canvas>";
    }
    std::string path = folder() + "large.xml";
    writeFile(path, layout + "</Layout>");
    return path;
}

void openLayoutOf200Controls(benchmark::State& state) {
    start();
    std::string path = writeLayout();
    for (auto _ : state) {
        D_Frame* frame = D_UI::Instance()->LoadFrame(path);
        frame->SetVisible(true);
        frame->GetRoot()->reloadTexture();
        state.PauseTiming();
        delete frame;
        hostFrame(0.f);
        state.ResumeTiming();
    }
}
BENCHMARK(openLayoutOf200Controls)->Unit(benchmark::kMicrosecond);

void parseLayoutOnly(benchmark::State& state) {
    const std::string bytes = readFile(writeLayout()).value_or("");
    for (auto _ : state) {
        tinyxml2::XMLDocument document;
        document.Parse(bytes.data(), bytes.size());
        benchmark::DoNotOptimize(document.RootElement());
    }
}
BENCHMARK(parseLayoutOnly)->Unit(benchmark::kMicrosecond);

constexpr int rows = 500;
constexpr Size listSize{400, 700};
constexpr float rowHeight = 70;

void scrollListOf500Rows(benchmark::State& state) {
    start();
    D_Frame* frame = D_UI::Instance()->CreateFrame("Frame", 1024, 768);
    auto* list = makeControl<D_ListBox>(listSize.width, listSize.height);
    auto* row = makeControl<D_Canvas>(listSize.width, rowHeight);
    row->SetTouchEnable(true);
    auto* text = makeControl<D_Label>(300.f, 40.f);
    text->SetBmpFont("font_2.fnt");
    row->Append(text, "Text");
    list->SetTemplate(row);
    frame->Append(list, "List");
    frame->SetVisible(true);
    list->Build(rows);
    for (int i = 0; i < rows; ++i) list->Data(i)->Find<D_Label>("Text")->SetText("Row " + std::to_string(i));

    constexpr float top = listSize.height - rows * rowHeight;  // the offset that shows the first row
    float y = top, step = 33;
    auto scroll = [&] {
        y += step;
        if (y > 0 || y < top) step = -step;
        list->AdjustViewOffset({0, y});
        hostFrame(1 / 30.f);
    };
    // Once every row has been visible, scrolling creates nothing new.
    for (int i = 0; i < 2200; ++i) scroll();
    size_t before = allocations;
    for (auto _ : state) scroll();
    reportAllocations(state, before);
    delete frame;
}
BENCHMARK(scrollListOf500Rows)->Unit(benchmark::kMicrosecond);

void rebuildListOf500Rows(benchmark::State& state) {
    start();
    auto list = Ptr<D_ListBox>(makeControl<D_ListBox>(listSize.width, listSize.height));
    list->SetTemplate(makeControl<D_Canvas>(listSize.width, rowHeight));
    for (auto _ : state) {
        list->RemoveAll();
        for (int i = 0; i < rows; ++i) list->Append();
    }
}
BENCHMARK(rebuildListOf500Rows)->Unit(benchmark::kMillisecond);

}  // namespace
