#include "Classes/UI/Activity/CorvastTaskFrame.h"

#include <vector>

#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"

namespace {

enum : uint32_t { TextTitle = 34388, TextOpen = 34391, TextDone = 34392, TextReward = 34396 };
constexpr int GoSound = 10;

struct CorvastTask {
    int kind;  // of the achievement
    uint32_t name;
    uint32_t about = 0;  // text about its first level
};

const std::vector<CorvastTask>& tasks() {
    static const std::vector<CorvastTask> all = [] {
        std::vector<CorvastTask> all;
        const auto document = Tinyxml_loader::LoadTiXmlCodument("qz_data/CorvastTask.xml", false);
        const Row root(document ? document->RootElement() : nullptr);
        for (Row list : root) {
            for (Row row : list) {
                CorvastTask task{row.i32("KindID"), row.u32("NameID")};
                for (Row level : row) {
                    task.about = level.u32("TextId");
                    break;
                }
                all.push_back(task);
            }
            break;
        }
        return all;
    }();
    return all;
}

bool isActive() {
    constexpr uint32_t editionWithTasks = 4071183305;
    static const bool active = g_GameID == editionWithTasks &&
                               (PlatformImpl::getInstance()->IsInstalled("com.corvast.fiesta.evaluation") ||
                                PlatformImpl::getInstance()->IsInstalled("com.corvast.fiesta"));
    return active;
}

// The first task whose reward the player hasn't taken yet; null: none.
const CorvastTask* current() {
    if (!isActive()) return nullptr;
    for (const CorvastTask& task : tasks()) {
        const AchievementTask* state = playerAchievements->GetAchievementTask(uint8_t(task.kind));
        if (state && !state->isDone()) return &task;
    }
    return nullptr;
}

}  // namespace

void CorvastTaskFrame::_initUI() {
    FormBase::_initUI();
    onClick(
        "CanvasMain.CanvsTop.ButtomCanvas.GoBtn", [] { PlatformImpl::getInstance()->Invoker_Corvast_Task(); },
        GoSound);
}

void CorvastTaskFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.CanvsTop.ButtomCanvas.RewardLabel", TextReward);
    setText("CanvasMain.CanvsTop.ButtomCanvas.GoBtn.Label", Texts::Take);
}

void CorvastTaskFrame::_initData() {
    FormBase::_initData();
    const CorvastTask* task = current();
    const AchievementTask* state =
        task ? playerAchievements->GetAchievementTask(uint8_t(task->kind)) : nullptr;
    const bool done = state && state->isClaimable();
    const std::string info = "CanvasMain.CanvsTop.InfoCanvs.";
    setText(info + "NameLabel", task ? GetTextInfo(task->name) : "");
    setText(info + "StatusLabel", done ? TextDone : TextOpen);
    setText(info + "ContentLabel", task && task->about ? GetTextInfo(task->about) : "");
    enable("CanvasMain.CanvsTop.ButtomCanvas.GoBtn", done);
}

void CorvastTaskFrame::Refresh() {
    if (IsShow()) current() ? _initData() : Close();
}

void CorvastTaskFrame::TaskCompleted() {
    if (const CorvastTask* task = current()) playerAchievements->GainAchievementAward(uint8_t(task->kind));
}

void InstallCorvastTasks() {
    javaEvents().corvastTaskDone = CorvastTaskFrame::TaskCompleted;
    Achievements::onChange([] { CorvastTaskFrame::Instance()->Refresh(); });
    City::addIcon({.name = "CorvastTaskCanvas",
                   .picture = "ui/res/main/letter.png",
                   .open = [] { Screens::show("CorvastTaskFrame"); },
                   .state = [] { return CityIcon{.shown = current() != nullptr}; }});
    Screens::add("CorvastTaskFrame", [] { return CorvastTaskFrame::Instance(); });
}
