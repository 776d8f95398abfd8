#include "Classes/UI/Friends/VkInvitesFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

using engine::formatText;

namespace {

std::string pathOf(const T_VK_UserInfo& person) {
    return engine::writablePath() + "VK_Face/" + person.photoFile;
}

}  // namespace

VkInvitesFrame::VkInvitesFrame()
    : EdgePanel("VkInvites.xml"), m_photos([this](int64_t id) { _reflashPhoto(id); }) {}

void VkInvitesFrame::_initUI() {
    EdgePanel::_initUI();
    find(m_list, "Panel.CanvasMain.CanvasPage.FriendlList");
    onClick("Panel.CanvasMain.CanvasPage.PageCanvs.PreCanvs", [this] { turn(-1); });
    onClick("Panel.CanvasMain.CanvasPage.PageCanvs.NextCanvs", [this] { turn(1); });
}

void VkInvitesFrame::_setText() {
    EdgePanel::_setText();
    setText("Panel.CanvasMain.CanvasTab.CanvasTab_1.Label", Texts::Friends);
}

void VkInvitesFrame::InitFriendData(const std::string& file) {
    m_file = file;
    m_fileIsNew = true;
    m_owner = ownId();
}

void VkInvitesFrame::clearFriends() {
    m_friends.clear();
    m_photos.clear();
    m_page = 0;
}

void VkInvitesFrame::LoadFrame() {
    if (!std::exchange(m_fileIsNew, false)) return;
    clearFriends();
    m_friends = readVkFriends(m_file);
    _reflashList();
}

void VkInvitesFrame::tipClick() {
    if (!IsExpanded()) {
        if (std::exchange(m_owner, ownId()) != ownId()) clearFriends();
        if (m_friends.empty()) PlatformImpl::getInstance()->VKInviteFriend();  // requests the list
    }
    EdgePanel::tipClick();
}

void VkInvitesFrame::slides(bool in) {
    if (in) _reflashList();
}

int VkInvitesFrame::pages() const {
    return std::max(1, (int(m_friends.size()) + RowsPerPage - 1) / RowsPerPage);
}

void VkInvitesFrame::turn(int by) {
    const int page = std::clamp(m_page + by, 0, pages() - 1);
    if (std::exchange(m_page, page) != page) _reflashList();
}

void VkInvitesFrame::_reflashList() {
    if (!IsShow()) return;
    setText("Panel.CanvasMain.CanvasPage.PageCanvs.PageLabel", formatText("%d/%d", m_page + 1, pages()));
    m_rows.clear();
    const size_t first = size_t(m_page) * RowsPerPage;
    m_list->Build(std::min(int(m_friends.size() - first), RowsPerPage));
    for (int i = 0; i < m_list->Count(); ++i) {
        const T_VK_UserInfo& person = m_friends[first + size_t(i)];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvs");
        m_rows[person.id] = row;
        row->SetText("FirstName", person.firstName);
        row->SetText("LastName", person.lastName);
        row->SetText("InviteCanvs.Label", Texts::Invite);
        row->SetPicture("FaceCanvs.FaceImg", _getPhoto(person));
        onTap(row->Find("InviteCanvs"), this,
              [id = person.id] { PlatformImpl::getInstance()->VKFriendInvited(id); });
    }
}

std::string VkInvitesFrame::_getPhoto(const T_VK_UserInfo& person) {
    if (person.photoFile.empty() || m_photos.isWaiting(person.id)) return defaultFace(person.id);
    if (engine::exists(pathOf(person))) return pathOf(person);
    m_photos.fetch({.userId = person.id, .url = person.photo, .file = pathOf(person)});
    return defaultFace(person.id);
}

void VkInvitesFrame::_reflashPhoto(int64_t id) {
    const auto row = m_rows.find(int32_t(id));
    const auto person = std::ranges::find(m_friends, int32_t(id), &T_VK_UserInfo::id);
    if (IsShow() && row != m_rows.end() && person != m_friends.end())
        row->second->SetPicture("FaceCanvs.FaceImg", pathOf(*person));
}
