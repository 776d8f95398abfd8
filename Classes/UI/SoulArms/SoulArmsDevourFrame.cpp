#include "Classes/UI/SoulArms/SoulArmsDevourFrame.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int KindsAtOnce = 4;  // how many kinds of books the player can choose at once
constexpr int FedEffect = 145, FedSound = 903;
enum : uint32_t {
    TextWhereFrom = 34692,
    TextTitle = 117711,
    TextMost = 117712,
    TextToday = 117713,
    TextFromBattles = 117714,
    TextFromBooks = 117715,
    TextEveryDay = 117716,
    TextTapBooks = 117717,
    TextWhetstones = 117725,
    TextFull = 117760
};

const SoulArmsRules& rules() {
    soulArmsTables().GetSoulArmsLVInfo(0);  // loads the table
    return soulArmsTables().soulArmsRules();
}
// Returns how many whetstones the experience of books makes.
int pointsFor(int experience) { return rules().Book > 0 ? experience / rules().Book : 0; }
// Returns the experience of a book; 0: it can't become whetstones.
int valueOf(uint16_t book) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(book);
    return item && rules().Book > 0 ? std::max(item->Data, 0) : 0;
}

}  // namespace

void SoulArmsDevourFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { closeToCaller(); });
    onClick("CanvasMain.InfoCanvs.BottomCanvs.CanvasBtnDevour", [this] { _changeTab(DevourTabBooks); });
    onClick("CanvasMain.DevourCanvs.CanvasBack", [this] { _changeTab(DevourTabInfo); });
    onClick("CanvasMain.DevourCanvs.CanvasConfirm", [this] { _devourItem(); });
    // Where whetstones come from.
    onClick("CanvasMain.LeftCanvs.img1",
            [this] { explain(formatText(GetTextInfo(TextFromBattles), int(rules().Exp))); });
    onClick("CanvasMain.LeftCanvs.img2", [this] { explain(GetTextInfo(TextFromBooks)); });
    onClick("CanvasMain.LeftCanvs.img3",
            [this] { explain(formatText(GetTextInfo(TextEveryDay), amountText(rules().Daygive).c_str())); });
    m_tip.attach(this, "CanvasTip", "TipShade");
    onClick(
        "CanvasTip", [this] { m_tip.hide(); }, Silent);
    m_books.attach(
        this, get<D_ListBox>("CanvasMain.DevourCanvs.DevourListBox"),
        {.value = valueOf,
         .room = [] { return (int64_t(rules().MAX) - GetMainPlayer()->soulArms.points) * rules().Book; },
         .shown = pointsFor,
         .enough = TextFull},
        [this] { showPoints(); });
}

void SoulArmsDevourFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    const std::pair<const char*, uint32_t> texts[] = {
        {"LeftCanvs.CanvasItem.SoulArmsTitleLabel", TextWhetstones},
        {"LeftCanvs.TitleLabel", TextWhereFrom},
        {"InfoCanvs.IntroCanvs.TitleLabel", Texts::HowThisWorks},
        {"InfoCanvs.BottomCanvs.CanvasBtnDevour.Label", Texts::Improve},
        {"DevourCanvs.CanvasConfirm.Label", Texts::Ok},
        {"DevourCanvs.CanvasBack.Label", Texts::Back},
        {"DevourCanvs.TipLabel", TextTapBooks}};
    for (auto [label, text] : texts) setText(std::string("CanvasMain.") + label, text);
    setText("CanvasMain.InfoCanvs.IntroCanvs.Label",
            formatText(GetTextInfo(TextMost), amountText(rules().MAX).c_str()));
}

void SoulArmsDevourFrame::Show() {
    m_caller = nullptr;
    m_tab = DevourTabInfo;
    openOrUpdate();
}

void SoulArmsDevourFrame::ShowDevour(FormBase* caller) {
    m_caller = caller;
    m_tab = DevourTabBooks;
    openOrUpdate();
}

void SoulArmsDevourFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    _changeTab(m_tab);
}

void SoulArmsDevourFrame::_doClose() {
    m_effect.stop();
    FormBase::_doClose();
}

void SoulArmsDevourFrame::Refresh() {
    if (IsShow()) _changeTab(m_tab);
}

void SoulArmsDevourFrame::ShowDevourEffect() {
    if (IsShow()) m_effect.play(FedEffect, get("CanvasMain.LeftCanvs.CanvasItem.IconImg"));
}

void SoulArmsDevourFrame::_changeTab(E_SoulArmsDevourFrameTab tab) {
    m_tab = tab;
    m_tip.hide();
    show("CanvasMain.InfoCanvs", tab == DevourTabInfo);
    show("CanvasMain.DevourCanvs", tab == DevourTabBooks);
    setText("CanvasMain.InfoCanvs.IntroCanvs.ContentLabel",
            formatText(GetTextInfo(TextToday), amountText(GetMainPlayer()->soulArms.devoured).c_str(),
                       amountText(rules().Explimit).c_str()));
    std::vector<const T_ItemInfo*> books;
    GetDBItemsByType(LevelLessons, books);
    m_books.open(get<D_ListBox>("CanvasMain.DevourCanvs.TopCanvs.TableListBox"), KindsAtOnce, books);
    m_books.showShelf();
    showPoints();
}

void SoulArmsDevourFrame::showPoints() {
    auto* points = get<D_Canvas>("CanvasMain.LeftCanvs.CanvasItem");
    const int added = pointsFor(int(std::min<int64_t>(m_books.pending(), INT32_MAX)));
    points->SetText("SoulArmsLabel", amountText(GetMainPlayer()->soulArms.points));
    points->SetText("SoulArmsAddLabel", added > 0 ? formatText("+%d", added) : "");
    enable("CanvasMain.DevourCanvs.CanvasConfirm", !m_books.chosen().empty());
}

void SoulArmsDevourFrame::explain(const std::string& text) {
    setText("CanvasTip.Label", text);
    m_tip.show();
}

void SoulArmsDevourFrame::_devourItem() {
    constexpr int noReader = 0;
    if (!m_books.give(noReader, FeedSoulArms)) return;
    AudioManager::Instance()->PlayEffect(FedSound);
    showPoints();
}
