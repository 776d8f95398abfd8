#include "Classes/Platform/NodeViewer.h"

#include <set>

#include "Classes/Logic/scene/node/CometNode.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/scene/Keys.h"
#include "engine/scene/Layer.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int columns = 6, rows = 4;
constexpr float swipe = 40;           // the shortest one, in points
constexpr float pauseSeconds = 0.5f;  // between two plays
constexpr uint8_t grass[] = {0x8D, 0xBA, 0x5C};

// Plays one node again and again. A node that flies moves through its cell.
class Stand : public Node {
public:
    // `statusIndex` counts through the node's statuses, and begins again after the last.
    Stand(int id, int level, int statusIndex, Size place)
        : m_place(place), m_id(id), m_level(level), m_statusIndex(statusIndex) {
        INode* node = play();
        const NodeInfo* info = node ? node->GetNodeInfo() : nullptr;
        std::string name = formatText("%d · %d", id, level);
        // For an id or level without a row of its own, the manager returns a similar node.
        if (info && (info->id != id || info->level != level))
            name += formatText(" is %d · %d", info->id, int(info->level));
        if (info) name += formatText("  status %d", statusOf(*info));
        auto* label = Label::create(name, "Arial", 14);
        constexpr float aboveEdge = 12;
        label->setPosition(0, aboveEdge - place.height / 2);
        addChild(label, 1);
    }

private:
    // Returns the new node; null if there is none with this id.
    INode* play() {
        if (m_node) m_node->remove();
        m_node = NodeManager::GetInstance()->GetNode(m_id, m_level);
        if (!m_node) return nullptr;
        int status = m_node->GetNodeInfo() ? statusOf(*m_node->GetNodeInfo()) : 0;
        addChild(m_node);
        m_node->PlayWithoutMap();
        m_node->SetPlayStopEvent(bind(this, &Stand::ended));
        m_node->SetMoveEndEvent(bind(this, &Stand::ended));
        m_node->Play(status);

        bool walks = m_node->GetMoveState();  // walking needs a map
        const float width = m_place.width * 0.6f, height = m_place.height * 0.5f;
        constexpr float lapSeconds = 2;
        if (auto* lap = dynamic_cast<TrajectoryNode*>(m_node.get())) {
            constexpr bool counterClockwise = true;
            lap->PlayWidthRect(lapSeconds, width, height, counterClockwise);
        } else if (auto* corners = dynamic_cast<TrajectoryNode2*>(m_node.get())) {
            constexpr bool clockwise = true;
            corners->PlayWidthRect(lapSeconds, width, height, clockwise, TrajectoryNode2::TopLeft);
        } else if (m_node->flightMode != FlightNone && m_node->flightMode != FlightOwn && !walks) {
            fly();
        } else {
            fit();
        }
        return m_node;
    }

    // Moves the node through its cell in a second.
    void fly() {
        Point from{-m_place.width * 0.35f, -m_place.height * 0.2f};
        m_node->setPosition(from);
        m_node->MoveTo(1, -from.x, -from.y);
    }

    // Shrinks a node that is larger than its cell.
    void fit() {
        Size size = m_node->getContentSize() * m_node->getScale();
        float scale = std::min({1.f, m_place.width * 0.9f / std::max(size.width, 1.f),
                                m_place.height * 0.75f / std::max(size.height, 1.f)});
        m_node->setScale(m_node->getScale() * scale);
        constexpr float aboveName = 8;
        m_node->setPosition(0, aboveName);
    }

    bool ended(INode*) {
        stopActions();
        run(Sequence::create(Delay::create(pauseSeconds), Call::create(bind(this, [this] { play(); }))));
        return true;
    }

    // Returns the status with the index `m_statusIndex`, or 0 if the node has none.
    int statusOf(const NodeInfo& info) const {
        std::set<int> ids;
        for (const auto& [id, status] : info.statuses) ids.insert(id);
        for (const auto& [id, entry] : info.entries)
            if (id >= 0) ids.insert(id);
        int count = int(ids.size());
        if (count == 0) return 0;
        const int index = (m_statusIndex % count + count) % count;  // also for an index below 0
        return *std::next(ids.begin(), index);
    }

    Size m_place;
    int m_id, m_level, m_statusIndex;
    Weak<INode> m_node;
};

// Shows a page of stands, or a single stand.
class Sheet : public Layer, public TextInput {
public:
    Sheet() : m_nodes(NodeManager::GetInstance()->allNodes()) {
        setTouchEnabled(true);
        show();
    }
    ~Sheet() override {
        if (attached() == this) attach(nullptr);
    }
    void onEnter() override {
        Layer::onEnter();
        attach(this);
    }

    bool touchBegan(Touch*) override { return true; }
    void touchEnded(Touch* touch) override {
        Point way = touch->getLocation() - touch->getStartLocation();
        if (std::abs(way.x) > std::max(swipe, std::abs(way.y))) turn(way.x < 0 ? 1 : -1);
        if (std::abs(way.y) > std::max(swipe, std::abs(way.x))) m_statusIndex += way.y > 0 ? 1 : -1;
        show();
    }

    void insertText(const std::string& typed) override {
        for (char c : typed) {
            if (c == '\n') m_asked.clear();
            if ((c >= '0' && c <= '9') || c == '/') m_asked += c;
        }
        m_statusIndex = 0;
        show();
    }
    void deleteBackward() override {
        if (!m_asked.empty()) m_asked.pop_back();
        show();
    }

private:
    void turn(int by) {
        int pages = std::max(1, (int(m_nodes.size()) + columns * rows - 1) / (columns * rows));
        m_page = (m_page + by + pages) % pages;
        m_statusIndex = 0;
    }

    void show() {
        removeChildren();
        Size window = Director::winSize();
        constexpr int bytesPerPixel = 3;
        auto* ground = Sprite::create(Texture::create(*Image::create(1, 1, bytesPerPixel, grass)));
        ground->setScale(window.width, window.height);
        ground->setPosition(window.width / 2, window.height / 2);
        addChild(ground);
        if (!m_asked.empty()) {
            size_t slash = m_asked.find('/');
            int level = slash == std::string::npos ? 1 : std::atoi(m_asked.c_str() + slash + 1);
            return place(std::atoi(m_asked.c_str()), level, {{}, window});
        }
        Size cell{window.width / columns, window.height / rows};
        for (int i = 0; i < columns * rows; ++i) {
            size_t index = size_t(m_page * columns * rows + i);
            if (index >= m_nodes.size()) break;
            const auto& [id, level] = m_nodes[index];
            const float column = float(i % columns), row = float(i / columns);  // row 0 is the top one
            place(id, level, {{column * cell.width, window.height - (row + 1) * cell.height}, cell});
        }
    }

    void place(int id, int level, const Rect& cell) {
        Node* stand = autoreleased(new Stand(id, level, m_statusIndex, cell.size));
        stand->setPosition(cell.midX(), cell.midY());
        addChild(stand);
    }

    std::vector<std::pair<int, int>> m_nodes;  // ids and levels
    int m_page = 0, m_statusIndex = 0;
    std::string m_asked;  // a node's number and level, typed
};

class NodeViewer : public Application {
public:
    void launched() override {
        Node* scene = Node::create();
        scene->addChild(autoreleased(new Sheet));
        Director::runScene(scene);
    }
    void background() override {}
    void foreground() override {}
};

}  // namespace

std::unique_ptr<Application> makeNodeViewer() { return std::make_unique<NodeViewer>(); }
