#include "Classes/UI/Guild/GuildEditor.h"

#include <algorithm>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/NameBox.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/Guild/MyConsortiaRenameFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextTooLong = 553,
    TextNoNumber = 34232,
    TextFound = 36002,
    TextName = 36007,
    TextBanner = 36008,
    TextNotice = 36009,
    TextPower = 36010,
    TextChoose = 36024,
    TextNoticeTooLong = 36033,
    TextGlowing = 36144,
    TextFree = 36145,
    TextCosts = 36156
};

constexpr int LongestPower = 16;   // how much fits into the box for the battle power
constexpr int LongestNotice = 85;  // letters, most of which have up to three bytes
constexpr int MostNoticeBytes = 255;
constexpr int FirstBanner = 37;  // the banner that is chosen for a new guild
constexpr char BannerCell[] = "ItemCanvs_%d";

int64_t lettersOf(const std::string& utf8) {
    return std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; });
}

}  // namespace

void GuildEditor::attach(MyConsortiaFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("CanvsCreate");
    m_name = m_page->Find<D_EditBox>("NameEdit");
    m_notice = m_page->Find<D_EditBox>("MemoEdit");
    m_power = m_page->Find<D_EditBox>("BattlePowerEdit");
    limitName(m_name, LongestName);
    m_power->setInputMaxLength(LongestPower);
    m_banner.attach(m_page->Find<D_Image>("MarkImg"));
    onTap(m_page->Find("CanvsChoose"), frame, [this] { openBanners(); });
    onTap(m_page->Find("CanvasOk"), frame, [this] { accept(); });
    onTap(m_page->Find("CanvsRename"), frame, [this] { MyConsortiaRenameFrame::Instance()->Show(m_frame); });
}

void GuildEditor::setText() {
    const std::pair<const char*, uint32_t> texts[] = {
        {"NameLabel", TextName},           {"MarkLabel", TextBanner},
        {"MemoLabel", TextNotice},         {"BattlePowerLabel", TextPower},
        {"CanvsChoose.Label", TextChoose}, {"CanvsRename.Label", Texts::Change},
        {"NameLabelTip", TextCosts}};
    for (auto [label, text] : texts) m_page->SetText(label, text);
    m_name->SetTip(nameHint(LongestName));
    m_notice->SetTip(formatText(GetTextInfo(Texts::UpToLetters), LongestNotice));
    auto* banners = m_frame->get<D_Canvas>("CanvsBanner");
    banners->SetText("LabelTip_1", TextGlowing);
    banners->SetText("LabelTip_2", TextFree);
}

void GuildEditor::open(bool founds) {
    m_founds = founds;
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    m_frame->showPage(GuildPage::Editor);
    m_page->SetText("CanvasOk.Label", founds ? uint32_t(TextFound) : Texts::Ok);
    m_page->Show("CanvsRename", !founds);
    m_name->SetEditEnable(founds);
    m_name->SetText(founds ? "" : text(guild.name));
    m_notice->SetText(founds ? "" : text(guild.notice));
    showNumber(m_power, founds ? 0 : guild.neededPower);
    choose(founds ? FirstBanner : guild.banner);
}

// --- The banner

void GuildEditor::openBanners() {
    m_frame->showBack(true);
    m_frame->showPage(GuildPage::Banners);
    struct BannerList {
        D_ListBox* list;
        D_Canvas* row = nullptr;  // the row that is being filled
        int nextCell = 0;         // the next cell of `row` to fill, from 0
    };
    BannerList glowing{m_frame->get<D_ListBox>("CanvsBanner.BannerListBox_1")};
    BannerList plain{m_frame->get<D_ListBox>("CanvsBanner.BannerListBox_2")};
    for (D_ListBox* list : {glowing.list, plain.list}) list->RemoveAll();
    const int inRow = int(plain.list->CellsInRow(BannerCell));
    for (const T_CorpsBannerInfo& banner : guildTables().guildBanners()) {
        BannerList& target = banner.Cash > 0 ? glowing : plain;
        if (target.nextCell == 0) {
            target.row = target.list->Append();
            for (int i = 1; i <= inRow; ++i) target.row->Show(formatText(BannerCell, i), false);
        }
        auto* cell = target.row->Find<D_Canvas>(formatText(BannerCell, target.nextCell + 1));
        target.nextCell = (target.nextCell + 1) % inRow;
        cell->setVisible(true);
        cell->SetPicture("ImageBanner", banner.ImageIcon);
        onTap(cell, m_frame, [this, id = banner.ID] {
            m_frame->showBack(false);
            m_frame->showPage(GuildPage::Editor);
            choose(id);
        });
    }
}

void GuildEditor::choose(int banner) {
    m_banner.show(banner);
    showPrices();
}

int GuildEditor::price() const {
    return guildTables().bannerPrice(m_banner.banner(), m_founds ? 0 : Guild::record().banner);
}

void GuildEditor::showPrices() {
    showPrice(m_page->Find<D_Canvas>("MoneyCanvas"),
              {.type = RewardMoney, .amount = guildTables().guildCosts().CreateMoney});
    showPrice(m_page->Find<D_Canvas>("ProduceCanvas"), {.type = RewardCredits, .amount = price()});
    m_page->Show("NameLabelTip", m_founds || price() > 0);
    m_page->Show("MoneyCanvas", m_founds);
    m_page->Show("ProduceCanvas", price() > 0);
}

// --- To the server

void GuildEditor::accept() {
    const std::string notice = m_notice->GetText();
    if (notice.size() > MostNoticeBytes || lettersOf(notice) > LongestNotice) return say(TextNoticeTooLong);
    if (!readPower()) return;  // checked before the player is asked to pay
    PayAlertFrame* pay = PayAlertFrame::Instance();
    const int coins = guildTables().guildCosts().CreateMoney;
    if (m_founds && GetMainPlayer()->GetMoney() < coins)
        pay->DoPay(PayMoney, coins, PayFoundGuild, {price()}, m_frame);  // asks for coins and sparks at once
    else if (price() > 0)
        pay->DoPay(PayCredits, price(), m_founds ? PayFoundGuild : PayEditGuild, {}, m_frame);
    else
        m_founds ? DoCreateConsortia() : DoEditConsortia();
}

// Reads the battle power that applicants need. If the text isn't a plain number, the player is told so.
std::optional<int32_t> GuildEditor::readPower() const {
    constexpr size_t mostDigits = 12;  // further digits aren't read, so a longer number is refused
    const std::string typed = m_power->GetText();
    const int64_t number = std::atoll(typed.substr(0, mostDigits).c_str());
    if (!typed.empty() && typed != std::to_string(number)) {
        say(TextNoNumber);
        return std::nullopt;
    }
    showNumber(m_power, number);
    return int32_t(std::clamp<int64_t>(number, 0, Guild::MostNeededPower));
}

void GuildEditor::DoCreateConsortia() const {
    const std::optional<int32_t> power = readPower();
    if (!power) return;
    if (lettersOf(m_name->GetText()) > LongestName) return say(TextTooLong);
    RequestCreateConsortia(m_name->GetText(), m_notice->GetText(), uint8_t(m_banner.banner()), *power);
}

void GuildEditor::DoEditConsortia() const {
    if (!Guild::isManager()) return;
    if (const std::optional<int32_t> power = readPower())
        RequestEditConsortia(*power, uint8_t(m_banner.banner()), m_notice->GetText());
}
