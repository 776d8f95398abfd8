/*
 * Shows the player's own hatching egg and, page by page, the eggs of other guild members that he
 * can help to warm. Opening the window forgets the old data and sends requests; the answers fill
 * `m_own` and `m_eggs`, and `showOwn` and `showPage` draw from these. A tap on a help button sends
 * a request and leaves the counts alone until the server answers. `takesHelp` is the common rule
 * for the button of a row, the button for all eggs and the town's icon.
 */
#include "Classes/UI/Pets/ConsortiaPetListFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// The player's own egg, and the buttons beside it.
const std::string OwnCanvas = "CanvasRankMain.ConsortiaInfoCanvs", Own = OwnCanvas + '.';
enum : uint32_t {
    TextHelp = 36148,
    TextHatchesIn = 113008,
    TextWarmAll = 113048,
    TextAskForHelp = 113049,
    TextFriendsKnowAlready = 113052,
    TextNoColdEggs = 113053,
    TextNoEggHatches = 113054
};

Player_Pet& eggs() { return *Player_Pet::Instance(); }

// Shows how often an egg was helped. `most`: how often it can be helped.
void showHelps(D_Canvas* canvas, int helps, int most) {
    auto* bar = canvas->Find<D_Progress>("ProCreate");
    // The bar's maximum is at least 1, even if an egg takes no help. With 12 helps of 10 the bar
    // stops at 10, while the label reads "12/10".
    bar->SetMaximum(std::max(most, 1));
    bar->SetContentValue(std::min(helps, most));
    canvas->SetText("PowerLabel", formatText("%d/%d", helps, most));
}

}  // namespace

void ConsortiaPetListFrame::_initUI() {
    FormBase::_initUI();
    m_pager.attach(this, get<D_Canvas>("PageCanvas"), [this](int page) { showPage(page); });
    onClick(Own + "HelpCanvs", [this] { askForHelp(); });
    onClick(Own + "HelpAllCanvs", [] { RequestPetEggSpeedHelp(EverybodysEggs); });
}

void ConsortiaPetListFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::EggHelp));
    setText(Own + "TimeLeftTitle", TextHatchesIn);
    setText(Own + "NoEgg", TextNoEggHatches);
    setText(Own + "HelpCanvs.Label", TextAskForHelp);
    setText(Own + "HelpAllCanvs.Label", TextWarmAll);
    setText("CanvasRankMain.NobodyLabel.Label", TextNoColdEggs);
}

void ConsortiaPetListFrame::_initData() {
    FormBase::_initData();
    m_eggs.clear();
    m_own = {};
    m_pager.forget();
    // The state of the player's own egg is requested just when it isn't known, the list of helps
    // at each opening.
    if (!eggs().isHatchInfoValid()) eggs().askForHatchInfo();
    RequestPetEggSpeedHelpInfo();
    setText(Own + "Name", GetMainPlayer()->GetName());
    // Both parts are drawn at once from the emptied data, so the window shows no earlier eggs
    // while it waits for the answers.
    showOwn();
    showPage(0);
}

// If no member can be helped any more, removes the town's icon for this window.
void ConsortiaPetListFrame::_doClose() {
    // `none_of` is also true for an empty list, so the icon goes in that case, too.
    if (std::ranges::none_of(m_eggs, takesHelp)) {
        eggs().isWantedForHelp = false;
        City::refresh();
    }
    FormBase::_doClose();
}

// --- The player's own egg

void ConsortiaPetListFrame::showOwn() {
    auto* own = get<D_Canvas>(OwnCanvas);
    const int type = eggs().GetHatchingType();
    const bool inGuild = GetMainPlayer()->GetConsortiaMySelf().guildId >= 1;
    const bool hatches = type != 0;
    for (const char* part : {"ProCreate", "PowerLabel", "TimeLeftTitle", "TimeLeft"})
        own->Show(part, hatches);
    own->Show("NoEgg", !hatches);
    own->SetPicture("EggImg", hatches ? Player_Pet::GetPetEggResourse(type) : "ui/res/Pet/nest.png");
    // Asking needs a hatching egg, a guild (an id from 1) and no earlier request for this egg. The
    // button just turns gray and isn't disabled, so a tap still reaches `askForHelp`, which can
    // tell the player what is wrong.
    const bool mayAsk = hatches && inGuild && !eggs().GetHatchInfo().helpAsked;
    own->Find<D_Image>("HelpCanvs.BkgImg")->SetGray(!mayAsk);
    showHelps(own, m_own.helps, Player_Pet::GetEggHelps(type));
    Update(0);  // shows the time
}

// This can turn the button gray when the time is up, but never takes the gray away; `showOwn` does
// that, and so it calls this last.
void ConsortiaPetListFrame::Update(float) {
    if (!IsShow()) return;
    const int left = eggs().GetHatchingType() ? eggs().GetHatchTime() : 0;
    setText(Own + "TimeLeft", FormateDateTime(left));
    if (left <= 0) get<D_Image>(Own + "HelpCanvs.BkgImg")->SetGray(true);
}

void ConsortiaPetListFrame::RefreshHatchInfo() {
    if (!IsShow()) return;
    // When no egg hatches any more, its helps are forgotten, so that they don't count for the next
    // egg.
    if (!eggs().GetHatchingType()) m_own = {};
    showOwn();
}

// Both refusals come with a message. After the request, `showOwn` reads the hatch state again for
// the look of the button.
void ConsortiaPetListFrame::askForHelp() {
    if (!eggs().GetHatchingType()) return say(TextNoEggHatches);
    if (eggs().GetHatchInfo().helpAsked) return say(TextFriendsKnowAlready);
    eggs().MyRequestPetEggPublishSpeedHelp();
    showOwn();
}

void ConsortiaPetListFrame::RespPetEggOtherSpeedHelp(const MSG_RESP_PET_EGG_HELPSPEED& message) {
    m_own.helps = message.helps;
    if (IsShow()) showOwn();
}

// --- Eggs of other members

bool ConsortiaPetListFrame::takesHelp(const ConsortiaPetEggHelpInfo& egg) {
    // An egg with room for 10 helps takes one at 9 but not at 10, and none from a player who has
    // already helped it.
    return !egg.helped && egg.helps < Player_Pet::GetEggHelps(egg.type);
}

void ConsortiaPetListFrame::RespHelpInfoList(const MSG_RESP_PET_EGG_SPEEDHELPINFO& m) {
    if (!layout()) return;
    for (const ConsortiaPetEggHelpInfo& egg : Message::entries(m.eggs, m.count)) {
        // The server's list includes the player's own egg, which belongs in `m_own` and must not
        // appear among the others.
        if (egg.userId == GetMainPlayer()->GetUserId()) {
            m_own = egg;
            continue;
        }
        // The server sends the list again when an egg has changed.
        const auto known = std::ranges::find(m_eggs, egg.userId, &ConsortiaPetEggHelpInfo::userId);
        // A known egg is overwritten in its place, so it keeps its number in the list and no
        // member appears twice.
        if (known == m_eggs.end())
            m_eggs.push_back(egg);
        else
            *known = egg;
    }
    showOwn();
    // The list can come in several messages. The rows are drawn after the last one, starting at
    // the first page.
    if (m.last) showPage(0);
}

void ConsortiaPetListFrame::showPage(int page) {
    // The old page has to be read before `answered` gives the pager the new one; the comparison
    // below needs both.
    const int before = m_pager.page();
    const int count = int(m_eggs.size());
    m_pager.answered(page, Pager::pagesFor(count));
    const int first = m_pager.page() * Pager::RowsAPage;
    // If a page had 10 rows, 23 eggs would leave 23 - 20 = 3 for page 2. A page past the end gets
    // 0 rows, not a negative number.
    const int rows = std::clamp(count - first, 0, Pager::RowsAPage);
    auto* list = get<D_ListBox>("CanvasRankMain.MainListBox");
    // The list is built anew when the page or the number of rows changes. Otherwise the existing
    // rows are just filled again.
    if (m_pager.page() != before || list->Count() != rows) list->Build(rows);
    for (int i = 0; i < rows; ++i) showRow(list->Data(i), size_t(first + i));
    show("CanvasRankMain.NobodyLabel", m_eggs.empty());
    // This looks at the eggs of all pages, so the button can be enabled although no egg on this
    // page takes help.
    enable(Own + "HelpAllCanvs", std::ranges::any_of(m_eggs, takesHelp));
}

void ConsortiaPetListFrame::showRow(D_Canvas* item, size_t index) {
    auto* row = item->Find<D_Canvas>("ItemCanvs");
    const ConsortiaPetEggHelpInfo& egg = m_eggs[index];
    row->SetText("RankLabel", std::to_string(index + 1));
    row->SetText("Name", text(egg.name));
    row->SetPicture("EggImg", Player_Pet::GetPetEggResourse(egg.type));
    showHelps(row, egg.helps, Player_Pet::GetEggHelps(egg.type));
    row->SetText("HelpCanvs.Label", TextHelp);
    // The slot goes into the top byte, so eggs of one member in different slots get different
    // keys: user 5 with slot 2 gives 0x0200000000000005.
    const int64_t memberAndNest = egg.userId ^ (int64_t(egg.slot) << 56);
    // The handler copies the id and slot, because a reference into `m_eggs` would break when an
    // egg is added or removed.
    onTapFor(memberAndNest, row->Find("HelpCanvs"), this,
             [user = egg.userId, slot = egg.slot] { RequestPetEggSpeedHelp(user, slot); });
    row->Enable("HelpCanvs", takesHelp(egg));
}

void ConsortiaPetListFrame::RespPetEggSpeedHelp(const MSG_RESP_PET_EGG_SELFHELPSPEED& m) {
    for (const auto& warmed : Message::entries(m.eggs, m.count)) {
        const auto egg = std::ranges::find(m_eggs, warmed.userId, &ConsortiaPetEggHelpInfo::userId);
        // An egg may have left the list, or not have reached it yet; its answer is skipped.
        if (egg == m_eggs.end()) continue;
        egg->helped = 1;
        egg->helps = warmed.helps;
        // Erasing makes `egg` invalid, so it has to come last. The eggs behind it move up by one
        // number.
        if (warmed.done) m_eggs.erase(egg);
    }
    // The player stays on his page, but its rows are counted again, since eggs may be gone.
    if (IsShow()) showPage(m_pager.page());
}

void ConsortiaPetListFrame::RespRespPetEggPublishSpeedHelp(const MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP& m) {
    if (!IsShow()) return;
    auto egg = std::ranges::find(m_eggs, m.asking, &ConsortiaPetEggHelpInfo::userId);
    // `insert` returns the place of the new entry, which `egg` needs because growing can move the
    // whole vector. A member who is already listed keeps his entry, and the new egg replaces the
    // old one in it.
    if (egg == m_eggs.end()) egg = m_eggs.insert(egg, ConsortiaPetEggHelpInfo{});
    egg->userId = m.asking;
    egg->slot = m.slot;
    egg->type = m.type;
    // A newly announced egg starts without helps, also when the entry held an earlier egg that the
    // player had helped.
    egg->helps = egg->helped = 0;
    ::setText(egg->name, text(m.name));
    showPage(m_pager.page());
}
