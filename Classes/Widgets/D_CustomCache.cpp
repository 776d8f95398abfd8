#include "Classes/Widgets/D_CustomCache.h"

#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/LayoutLoader.h"

D_CustomCache* D_CustomCache::Instance() {
    static D_CustomCache cache;
    return &cache;
}

D_CustomCache::Register::Register(const std::string& file, Creator creator) {
    Instance()->m_creators[file] = std::move(creator);
}

D_Custom* D_CustomCache::GetCustom(const std::string& file, D_Frame* frame, int width, int height) {
    if (file.empty() || !frame) return nullptr;
    // The key contains the frame's folder, since layouts for right-to-left reading have one of their own,
    // with their own versions of the same files.
    const std::string& layout = frame->GetFile();
    const std::string folder = layout.substr(0, layout.rfind('/') + 1);
    const CustomKey key{folder + file, width, height};
    auto at = m_templates.find(key);
    if (at == m_templates.end()) {
        engine::Ptr<D_Custom> custom = GetCustomForList(file, width, height);
        LayoutLoader(*frame).addFile(*custom, file, LayoutLoader::OwnFolderFirst);
        at = m_templates.insert_or_assign(key, custom).first;
    }
    return static_cast<D_Custom*>(at->second->Clone());
}

D_Custom* D_CustomCache::GetCustomForList(const std::string& file, int width, int height) {
    if (file.empty()) return nullptr;
    auto creator = m_creators.find(file);
    if (creator != m_creators.end()) return creator->second(float(width), float(height), file);
    return makeControl<D_Custom>(float(width), float(height), file);
}
