#include "script/api/api.h"
#include "script/host/ScriptHandlerMgr.h"

namespace script {

using namespace cc;

const Classes handlers = {
    CLASS(ScriptHandlerMgr, void, PLAIN(getInstance, addObjectHandler, removeObjectHandler, removeObjectAllHandlers)),
};

}
