#include "Classes/UI/Activity/CorvastTaskFrame.h"

#include <vector>

#include "Classes/Data/OwnTable.h"
#include "Classes/Data/TextTables.h"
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
const std::string GoButton = "CanvasMain.CanvsTop.ButtomCanvas.GoBtn";

struct CorvastTask {
    uint8_t achievement;
    uint32_t name, about;  // ids of texts; `about` 0: none
};

OwnTable<std::vector<CorvastTask>> table("qz_data/CorvastTask.xml",
                                         [](const Row& root, std::vector<CorvastTask>& all) {
                                             for (Row task : root.child())
                                                 all.push_back({.achievement = task.u8("KindID"),
                                                                .name = task.u32("NameID"),
                                                                .about = task.child().u32("TextId")});
                                         });
const std::vector<CorvastTask>& tasks() { return *table; }

// Whether this is the edition with these tasks, and Corvast is installed.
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
        const AchievementTask* state = playerAchievements->GetAchievementTask(task.achievement);
        if (state && !state->isDone()) return &task;
    }
    return nullptr;
}

}  // namespace

void CorvastTaskFrame::_initUI() {
    FormBase::_initUI();
    onClick(
        GoButton, [] { PlatformImpl::getInstance()->Invoker_Corvast_Task(); }, GoSound);
}

void CorvastTaskFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.CanvsTop.ButtomCanvas.RewardLabel", TextReward);
    setText(GoButton + ".Label", Texts::Take);
}

void CorvastTaskFrame::_initData() {
    FormBase::_initData();
    const CorvastTask* task = current();
    const AchievementTask* state = task ? playerAchievements->GetAchievementTask(task->achievement) : nullptr;
    const bool done = state && state->isClaimable();
    const std::string info = "CanvasMain.CanvsTop.InfoCanvs.";
    setText(info + "NameLabel", task ? GetTextInfo(task->name) : "");
    setText(info + "StatusLabel", done ? TextDone : TextOpen);
    setText(info + "ContentLabel", task && task->about ? GetTextInfo(task->about) : "");
    enable(GoButton, done);
}

void CorvastTaskFrame::Refresh() {
    if (!IsShow()) return;
    if (current())
        _initData();
    else
        Close();
}

void CorvastTaskFrame::TaskCompleted() {
    if (const CorvastTask* task = current()) playerAchievements->GainAchievementAward(task->achievement);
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
