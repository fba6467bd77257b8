// A graphics library that takes no time, in the real one's place: what is left is the game's own work. Whoever calls
// clears away the arguments, so those that do nothing need not name theirs.
// clang-format off
namespace {
unsigned last = 0;
}
#define SILENT(name) int name() { return 0; }
#define MAKES(name) void name(int count, unsigned* names) { while (count-- > 0) *names++ = ++last; }

extern "C" {
SILENT(glActiveTexture) SILENT(glAttachShader) SILENT(glBindBuffer) SILENT(glBindFramebuffer)
SILENT(glBindRenderbuffer) SILENT(glBindTexture) SILENT(glBindVertexArray) SILENT(glBlendEquation)
SILENT(glBlendFuncSeparate) SILENT(glBlitFramebuffer) SILENT(glBufferData) SILENT(glBufferSubData) SILENT(glClear)
SILENT(glClearColor) SILENT(glColorMask) SILENT(glCompileShader) SILENT(glDeleteFramebuffers)
SILENT(glDeleteRenderbuffers) SILENT(glDeleteShader) SILENT(glDeleteTextures) SILENT(glDepthFunc) SILENT(glDepthMask)
SILENT(glDisable) SILENT(glDrawElements) SILENT(glEnable) SILENT(glEnableVertexAttribArray) SILENT(glFlush)
SILENT(glFramebufferRenderbuffer) SILENT(glGenerateMipmap) SILENT(glGetShaderInfoLog) SILENT(glGetUniformLocation)
SILENT(glIsEnabled) SILENT(glLinkProgram) SILENT(glPixelStorei) SILENT(glReadPixels) SILENT(glRenderbufferStorage)
SILENT(glScissor) SILENT(glShaderSource) SILENT(glTexImage2D) SILENT(glTexParameteri) SILENT(glTexSubImage2D)
SILENT(glUniform1i) SILENT(glUniform2f) SILENT(glUniform3f) SILENT(glUniform4f) SILENT(glUniform4fv)
SILENT(glUniformMatrix4fv) SILENT(glUseProgram) SILENT(glVertexAttribPointer) SILENT(glViewport)
MAKES(glGenBuffers) MAKES(glGenFramebuffers) MAKES(glGenRenderbuffers) MAKES(glGenTextures) MAKES(glGenVertexArrays)
unsigned glCreateProgram() { return ++last; }
unsigned glCreateShader(unsigned) { return ++last; }
void glGetIntegerv(unsigned, int* value) { *value = 0; }
void glGetProgramiv(unsigned, unsigned, int* good) { *good = 1; }
void glGetShaderiv(unsigned, unsigned, int* good) { *good = 1; }
}
